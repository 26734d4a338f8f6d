import { enableAutoUnmount, flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { reactive, type Component } from 'vue'
import SelectAddress from '@/components/address/SelectAddress.vue'
import BaseSelect from '@/components/field/BaseSelect.vue'
import CountTextArea from '@/components/field/CountTextArea.vue'
import CountVoiceArea from '@/components/field/CountVoiceArea.vue'
import EasyInput from '@/components/field/EasyInput.vue'
import InputSelect from '@/components/field/InputSelect.vue'
import OptionSelect from '@/components/field/OptionSelect.vue'
import Rate from '@/components/field/Rate.vue'
import RegionPicker from '@/components/field/RegionPicker.vue'
import TimePicker from '@/components/field/TimePicker.vue'
import ImageUploader from '@/components/media/ImageUploader.vue'
import OssUploader from '@/components/media/OssUploader.vue'
import VideoUploader from '@/components/media/VideoUploader.vue'
import FormCard from './FormCard.vue'
import type { FormItemConfig } from './formItems'
import type { FormRules } from './formRules'
import OutRepairType from './OutRepairType.vue'
import PubForm from './PubForm.vue'
import RadioChoice from './RadioChoice.vue'

type Values = Record<string, unknown>

enableAutoUnmount(afterEach)
beforeEach(() => setActivePinia(createPinia()))

function show(form: Values, items: FormItemConfig<Values, string>[], rules: FormRules<Values> = {}) {
  const view = mount(PubForm<Values>, {
    props: { form: reactive(form), items, rules },
    attachTo: document.body,
  })
  return {
    view,
    validate: () => (view.vm as unknown as { validate: () => boolean }).validate(),
    messages: () => view.findAll('.van-field__error-message').map(message => message.text()),
  }
}

const file = { url: 'https://files.test/1.jpg', viewPath: 'https://files.test/1.jpg' }

it.each<[FormItemConfig, Component, entered: unknown, value?: string, result?: string]>([
  [{ type: 'outrepair-type', prop: 'a' }, OutRepairType, [11]],
  [{ type: 'input', prop: 'a' }, EasyInput, '数控车床'],
  [{ type: 'input-number', prop: 'a' }, EasyInput, '1.5'],
  [{ type: 'input-textArea', prop: 'a' }, CountTextArea, '异响'],
  [{ type: 'input-voiceArea', prop: 'a' }, CountVoiceArea, '异响'],
  [{ type: 'rate', prop: 'a' }, Rate, 3],
  [{ type: 'radio', prop: 'a', options: [{ label: '是', value: '0' }] }, RadioChoice, '0'],
  [{ type: 'time-picker', prop: 'a' }, TimePicker, '2026-01-01 08:30'],
  [{ type: 'region-picker', prop: 'a' }, RegionPicker, '江苏省-苏州市'],
  [{ type: 'address', prop: 'a' }, SelectAddress, '澄湖路18号-东门'],
  [{ type: 'base-select', prop: 'a', props: { selectList: [] } }, BaseSelect, [24]],
  [{ type: 'input-select', prop: 'a' }, InputSelect, [1]],
  [{ type: 'input-select', prop: 'a', options: [{ text: '国企' }] }, OptionSelect, '国企'],
  [{ type: 'image-uploader', prop: 'a' }, ImageUploader, [file], 'defaultImage', 'onOnUploaded'],
  [{ type: 'oss-uploader', prop: 'a' }, OssUploader, [file], 'defaultFiles', 'finished'],
  [{ type: 'vedio-uploader', prop: 'a' }, VideoUploader, 'blob:1', 'defaultSrc', 'chooseVideo'],
])('binds %o', async (item, widget, entered, value = 'modelValue', result = 'update:modelValue') => {
  const { view } = show({}, [item])
  const field = view.getComponent(widget) as VueWrapper
  if (result.startsWith('on')) (field.props() as Record<string, (value: unknown) => void>)[result]!(entered)
  else field.vm.$emit(result, entered)
  await flushPromises()
  expect(view.props('form')).toEqual({ a: entered })
  expect(field.props()).toMatchObject({ [value]: entered })
})

it('tests the rules of the rows on screen only', async () => {
  const form = reactive<Values>({ kind: 1, model: '', system: '' })
  const { view, validate, messages } = show(
    form,
    [
      { type: 'input', prop: 'model', showModel: 'kind', showValue: '1' },
      { type: 'page-own', prop: 'system', hidden: true },
    ],
    {
      model: [{ required: true, message: '请输入型号' }],
      system: [{ required: true, message: '请选择数控系统' }],
    },
  )
  expect(validate()).toBe(false)
  await flushPromises()
  expect(messages()).toEqual(['请输入型号'])

  form.kind = 2
  await flushPromises()
  expect(view.findAll('.form-row')).toHaveLength(0)
  expect(validate()).toBe(true)

  await view.setProps({ items: [{ type: 'page-own', prop: 'system' }] })
  expect(validate()).toBe(false)
})

it('complains about a text when it is left, and until it is right', async () => {
  const form = reactive<Values>({ phone: '' })
  const { view, messages } = show(form, [{ type: 'input', prop: 'phone' }], {
    phone: [{ pattern: /^1\d{10}$/, message: '手机号码不正确', trigger: 'blur' }],
  })
  const input = view.get('input')
  await input.setValue('138')
  expect(messages()).toEqual([])
  await input.trigger('focusout')
  expect(messages()).toEqual(['手机号码不正确'])
  await input.setValue('1380000000')
  expect(messages()).toEqual(['手机号码不正确'])
  await input.setValue('13800000001')
  await flushPromises()
  expect(messages()).toEqual([])
})

it('brings the first fault of all forms into view', async () => {
  const scrolled = vi.spyOn(Element.prototype, 'scrollIntoView').mockReturnValue()
  const rules = { a: [{ required: true, message: '必填' }] }
  const [first, second] = [1, 2].map(() => show({}, [{ type: 'input', prop: 'a' }], rules))
  expect([first!.validate(), second!.validate()]).toEqual([false, false])
  await flushPromises()
  expect(scrolled.mock.contexts).toEqual([first, first].map(form => form!.view.get('.form-row').element))
})

it('draws a form that is described in one piece', async () => {
  const formModel = reactive({ reason: '' })
  const card = mount(FormCard<{ reason: string }>, {
    props: {
      dataModel: {
        formModel,
        formComponent: [{ type: 'input', model: 'reason', label: '失败原因' }],
        rules: { reason: [{ required: true, message: '请输入失败原因' }] },
      },
    },
  })
  const { validate } = card.vm as unknown as { validate: () => boolean }
  expect(validate()).toBe(false)
  await card.get('input').setValue('精度不足')
  expect(formModel.reason).toBe('精度不足')
  expect(validate()).toBe(true)
})
