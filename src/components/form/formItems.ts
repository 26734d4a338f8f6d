import type { Id } from '@/common/api'
import type { SelectOption } from '@/components/field/OptionSelect.vue'
import type { FileUploadOptions } from '@/components/media/FileUpload.vue'
import type { ImageUploaderOptions } from '@/components/media/ImageUploader.vue'
import type { ScanResult } from '@/components/media/useScan'
import type { VideoUploaderOptions } from '@/components/media/VideoUploader.vue'
import type { RegionChoice, RegionLevels } from '@/components/picker/RegionPopup.vue'
import type { Place } from '@/platform/places'
import type { DeviceChooseOptions } from './DeviceChoose.vue'

/** What every item says about its row. */
interface FormRow<Model> {
  /** The field of the form that holds the value; its rules stand under the same name. */
  prop: keyof Model & string
  label?: string
  /** Draws the mark; the rules do the test. */
  required?: boolean
  /** False takes the line under the row away. */
  border?: boolean
  labelPosition?: 'top' | 'left'
  hidden?: boolean
  /** Shows the row only while the form's field of this name equals `showValue`. */
  showModel?: keyof Model & string
  showValue?: string | number | boolean
}

interface TextOptions {
  placeholder?: string
  maxlength?: number
  disabled?: boolean
}

interface InputSelectOptions {
  placeholder?: string
  disabled?: boolean
  /** The name of what the host's own page has chosen. */
  defaultName?: string
  mode?: '' | 'tree' | 'time'
  selectList?: readonly { id?: Id; name?: string }[]
  treeProps?: { label?: string; children?: string; multiple?: boolean }
  click?: () => void
}

/** What the widget of each type takes; functions listen to its events of the same name. */
interface WidgetOptions {
  'outrepair-type': {
    placeholder?: string
    props?: { requireTypeId?: boolean; typeId?: Id; assetId?: Id }
  }
  'navigate-line': { placeholder?: string; disabled?: boolean; click?: () => void }
  input: TextOptions & { props?: { type?: 'number' | 'tel' } }
  'input-number': TextOptions
  'input-textArea': TextOptions & { props?: { showWarn?: boolean; rows?: number } }
  'input-voiceArea': TextOptions & {
    defaultVoicePath?: string
    props?: { showWarn?: boolean; showVoice?: boolean; rows?: number }
  }
  rate: object
  radio: { options: readonly { label: string; value: string | number }[]; disabled?: boolean }
  'time-picker': { placeholder?: string }
  'region-picker': {
    placeholder?: string
    disabled?: boolean
    params?: RegionLevels
    change?: (choice: RegionChoice) => void
  }
  address: { placeholder?: string; updateTip?: () => void; select?: (place: Place) => void }
  'image-uploader': { props?: ImageUploaderOptions }
  'vedio-uploader': { props?: VideoUploaderOptions }
  'oss-uploader': { props?: FileUploadOptions & { showExp?: boolean; srcList?: string[]; tips?: string } }
  'device-choose': {
    props?: DeviceChooseOptions & { click?: () => void; scanCallback?: (result: ScanResult) => void }
  }
  'base-select': {
    props: {
      config?: { title?: string; placeholder?: string; required?: boolean }
      selectList: readonly object[]
      defaultName?: string
      disabled?: boolean
    }
    change?: (entries: { label: string; value: Id }[]) => void
  }
  /** With `options` one of them, whose text becomes the value; else what the page or a tree gives. */
  'input-select': {
    placeholder?: string
    disabled?: boolean
    options?: readonly SelectOption[]
    props?: InputSelectOptions
  }
}

export type ItemsByType<Model = Record<string, unknown>> = {
  [Type in keyof WidgetOptions]: FormRow<Model> & { type: Type } & WidgetOptions[Type]
}

/**
 * One field of a form. `Own` names the types that the page draws itself, in the form's `form-item` slot.
 */
export type FormItemConfig<Model extends object = Record<string, unknown>, Own extends string = never> =
  ItemsByType<Model>[keyof WidgetOptions] | (FormRow<Model> & { type: Own })
