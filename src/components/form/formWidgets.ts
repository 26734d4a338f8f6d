import type { Component } from 'vue'
import SelectAddress from '@/components/address/SelectAddress.vue'
import BaseSelect from '@/components/field/BaseSelect.vue'
import CountStepper from '@/components/field/CountStepper.vue'
import CountTextArea from '@/components/field/CountTextArea.vue'
import CountVoiceArea from '@/components/field/CountVoiceArea.vue'
import DayPicker from '@/components/field/DayPicker.vue'
import EasyInput from '@/components/field/EasyInput.vue'
import InputSelect from '@/components/field/InputSelect.vue'
import NavigateLine from '@/components/field/NavigateLine.vue'
import OptionSelect from '@/components/field/OptionSelect.vue'
import Rate from '@/components/field/Rate.vue'
import RegionPicker from '@/components/field/RegionPicker.vue'
import TimePicker from '@/components/field/TimePicker.vue'
import ImageUploader from '@/components/media/ImageUploader.vue'
import OssUploader from '@/components/media/OssUploader.vue'
import VideoUploader from '@/components/media/VideoUploader.vue'
import DeviceChoose from './DeviceChoose.vue'
import type { FormItemConfig, ItemsByType } from './formItems'
import OutRepairType from './OutRepairType.vue'
import RadioChoice from './RadioChoice.vue'

/** An item of any form; its type may be the page's own. */
export type AnyItem = FormItemConfig<Record<string, unknown>, string>

type Values = Record<string, unknown>

type Widget = readonly [component: Component, attributes?: object]

/** Puts into the form what the person has entered. */
type Write = (field: string, value: unknown) => void

/** The widget of each type, and what it takes from the item beside the value. */
const widgets: {
  [Type in keyof ItemsByType]: (item: ItemsByType[Type], form: Values, write: Write) => Widget
} = {
  'outrepair-type': ({ placeholder, props }) => [OutRepairType, { placeholder, ...props }],
  'navigate-line': ({ placeholder, disabled, click }) => [
    NavigateLine,
    { placeholder, disabled, onClick: click },
  ],
  input: ({ placeholder, maxlength, disabled, label, props }) => [
    EasyInput,
    { placeholder, maxlength, disabled, 'aria-label': label, ...props },
  ],
  'input-number': ({ placeholder, maxlength, disabled, label }) => [
    EasyInput,
    { placeholder, maxlength, disabled, 'aria-label': label, type: 'digit' },
  ],
  'input-textArea': ({ placeholder, maxlength, disabled, label, props }) => [
    CountTextArea,
    { placeholder, maxlength, disabled, 'aria-label': label, ...props },
  ],
  'input-voiceArea': ({ placeholder, maxlength, disabled, label, voice, props }, form, write) => [
    CountVoiceArea,
    {
      placeholder,
      maxlength,
      disabled,
      'aria-label': label,
      ...props,
      showVoice: Boolean(voice),
      defaultVoicePath: voice && form[voice],
      onGetVoiceFilePath: (path: string) => voice && write(voice, path),
    },
  ],
  stepper: ({ label, props }) => [CountStepper, { 'aria-label': label, ...props }],
  rate: ({ label }) => [Rate, { 'aria-label': label }],
  radio: ({ options, disabled, label }) => [RadioChoice, { options, disabled, 'aria-label': label }],
  'time-picker': ({ placeholder }) => [TimePicker, { placeholder }],
  'day-picker': ({ placeholder, required }) => [DayPicker, { placeholder, isOptional: !required }],
  'region-picker': ({ placeholder, disabled, params, change }) => [
    RegionPicker,
    { placeholder, disabled, params, onChange: change },
  ],
  address: ({ placeholder, updateTip, select }) => [
    SelectAddress,
    { placeholder, onUpdateTip: updateTip, onSelect: select },
  ],
  'image-uploader': ({ props }) => [ImageUploader, { props }],
  'vedio-uploader': ({ props }) => [VideoUploader, { props }],
  'oss-uploader': ({ props }) => [OssUploader, props],
  'device-choose': ({ placeholder, required, props: { click, scanCallback, ...props } = {} }) => [
    DeviceChoose,
    { placeholder, isRequired: Boolean(required), ...props, onClick: click, onScanCallback: scanCallback },
  ],
  'base-select': ({ placeholder, props, change }) => [
    BaseSelect,
    { config: { placeholder }, ...props, onChange: change },
  ],
  'input-select'({ options, placeholder, disabled, required, props: { click, ...props } = {} }) {
    if (options) return [OptionSelect, { item: { options, placeholder }, disabled, isOptional: !required }]
    return [InputSelect, { placeholder, disabled, ...props, onClick: click }]
  },
}

/** Uploaders take and report their files under names of their own. */
const uploaderBindings: Record<string, readonly [value: string, result: string]> = {
  'image-uploader': ['defaultImage', 'onOnUploaded'],
  'vedio-uploader': ['defaultSrc', 'onChooseVideo'],
  'oss-uploader': ['defaultFiles', 'onFinished'],
}

/** The widget of an item, bound to the form; nothing for a type that the page draws itself. */
export function bindWidget(item: AnyItem, form: Values, write: Write) {
  const describe = widgets[item.type as keyof ItemsByType] as
    ((item: AnyItem, form: Values, write: Write) => Widget) | undefined
  if (!describe) return undefined
  const [component, attributes] = describe(item, form, write)
  const [valueName, resultName] = uploaderBindings[item.type] ?? ['modelValue', 'onUpdate:modelValue']
  const take = (value: unknown) => write(item.prop, value)
  return { component, attributes: { ...attributes, [valueName]: form[item.prop], [resultName]: take } }
}
