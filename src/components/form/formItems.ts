import type { Id } from '@/common/api'
import type { SelectOption } from '@/components/field/OptionSelect.vue'
import type { PageDataState } from '@/components/list/usePageData'
import type { FileUploadOptions } from '@/components/media/FileUpload.vue'
import type { ImageUploaderOptions } from '@/components/media/ImageUploader.vue'
import type { ScanResult } from '@/components/media/useScan'
import type { VideoUploaderOptions } from '@/components/media/VideoUploader.vue'
import type { RegionChoice, RegionLevels } from '@/components/picker/RegionPopup.vue'
import type { Place } from '@/platform/places'
import type { DeviceChooseOptions } from './DeviceChoose.vue'
import type { Demands } from './formRules'

/** What every item says about its row. */
interface FormRow<Model> extends Demands {
  /** The field of the form that holds the value. */
  prop: keyof Model & string
  label?: string
  /** The field's hint while it is empty. */
  placeholder?: string
  labelPosition?: 'top' | 'left'
  hidden?: boolean
  /** What the field offers, where that has to be loaded: the row says that it is on its way, or has got lost. */
  source?: PageDataState<unknown>
}

interface TextOptions {
  maxlength?: number
  disabled?: boolean
}

/** What the widget of each type takes; functions listen to its events of the same name. */
interface WidgetOptions<Model> {
  'outrepair-type': { props?: { requireTypeId?: boolean; typeId?: Id; assetId?: Id } }
  'navigate-line': { disabled?: boolean; click?: () => void }
  input: TextOptions & { props?: { type?: 'number' | 'tel' } }
  'input-number': TextOptions
  'input-textArea': TextOptions & { props?: { rows?: number } }
  /** The form's field `voice` holds the address of the spoken note; without it there is none. */
  'input-voiceArea': TextOptions & { voice?: keyof Model & string; props?: { rows?: number } }
  stepper: { props?: { max?: number; unit?: string } }
  rate: object
  radio: { options: readonly { label: string; value: string | number }[]; disabled?: boolean }
  'time-picker': object
  'day-picker': object
  'region-picker': { disabled?: boolean; params?: RegionLevels; change?: (choice: RegionChoice) => void }
  address: { updateTip?: () => void; select?: (place: Place) => void }
  'image-uploader': { props?: ImageUploaderOptions }
  'vedio-uploader': { props?: VideoUploaderOptions }
  'oss-uploader': { props?: FileUploadOptions & { showExp?: boolean; srcList?: string[]; tips?: string } }
  'device-choose': {
    props?: Omit<DeviceChooseOptions, 'placeholder' | 'isRequired'> & {
      click?: () => void
      scanCallback?: (result: ScanResult) => void
    }
  }
  'base-select': {
    props: { selectList: readonly object[]; defaultName?: string; disabled?: boolean }
    change?: (entries: { label: string; value: Id }[]) => void
  }
  /** With `options` one of them, whose text becomes the value; else what the page or a tree gives. */
  'input-select': {
    disabled?: boolean
    options?: readonly SelectOption[]
    props?: {
      /** The name of what the page has chosen. */
      defaultName?: string
      mode?: '' | 'tree' | 'time'
      selectList?: readonly { id?: Id; name?: string }[]
      treeProps?: { label?: string; children?: string; multiple?: boolean }
      click?: () => void
    }
  }
}

export type ItemsByType<Model = Record<string, unknown>> = {
  [Type in keyof WidgetOptions<Model>]: FormRow<Model> & { type: Type } & WidgetOptions<Model>[Type]
}

/** One field of a form. `Own` names the types that the page draws itself, in the form's `form-item` slot. */
export type FormItemConfig<Model extends object = Record<string, unknown>, Own extends string = never> =
  ItemsByType<Model>[keyof WidgetOptions<Model>] | (FormRow<Model> & { type: Own })
