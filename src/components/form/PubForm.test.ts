import { enableAutoUnmount, flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { reactive, type Component } from 'vue'
import SelectAddress from '@/components/address/SelectAddress.vue'
import BaseSelect from '@/components/field/BaseSelect.vue'
import CountStepper from '@/components/field/CountStepper.vue'
import CountTextArea from '@/components/field/CountTextArea.vue'
import CountVoiceArea from '@/components/field/CountVoiceArea.vue'
import DayPicker from '@/components/field/DayPicker.vue'
import EasyInput from '@/components/field/EasyInput.vue'
import InputSelect from '@/components/field/InputSelect.vue'
import OptionSelect from '@/components/field/OptionSelect.vue'
import Rate from '@/components/field/Rate.vue'
import RegionPicker from '@/components/field/RegionPicker.vue'
import TimePicker from '@/components/field/TimePicker.vue'
import { usePageData } from '@/components/list/usePageData'
import ImageUploader from '@/components/media/ImageUploader.vue'
import OssUploader from '@/components/media/OssUploader.vue'
import VideoUploader from '@/components/media/VideoUploader.vue'
import { isIgnoringTaps } from '@/runtime/ignoreTaps'
import type { FormItemConfig } from './formItems'
import OutRepairType from './OutRepairType.vue'
import PubForm from './PubForm.vue'
import RadioChoice from './RadioChoice.vue'

type Values = Record<string, unknown>

enableAutoUnmount(afterEach)
beforeEach(() => {
  setActivePinia(createPinia())
  vi.spyOn(console, 'error')
})

function show(form: Values, items: FormItemConfig<Values, string>[], slots = {}) {
  const view = mount(PubForm<Values>, {
    props: { form: reactive(form), items },
    slots,
    attachTo: document.body,
  })
  return {
    view,
    validate: () => (view.vm as unknown as { validate: () => boolean }).validate(),
    messages: () => view.findAll('.van-field__error-message').map(message => message.text()),
  }
}

const options = [1, 2].map(value => ({ label: `选项${value}`, value }))
const file = { url: 'https://files.test/1.jpg', viewPath: 'https://files.test/1.jpg' }

/**
 * Each kind of field: what somebody enters, and what draws it, with the names of its value where they are its own. What
 * leads to another page enters nothing by itself.
 */
const fields: [FormItemConfig, entered: unknown, widget?: Component, value?: string, result?: string][] = [
  [{ type: 'outrepair-type', prop: 'a' }, [11], OutRepairType],
  [{ type: 'navigate-line', prop: 'a' }, '立式加工中心'],
  [{ type: 'input', prop: 'a' }, '数控车床', EasyInput],
  [{ type: 'input-number', prop: 'a' }, '1.5', EasyInput],
  [{ type: 'input-textArea', prop: 'a' }, '异响', CountTextArea],
  [{ type: 'input-voiceArea', prop: 'a' }, '异响', CountVoiceArea],
  [{ type: 'stepper', prop: 'a' }, 1, CountStepper],
  [{ type: 'rate', prop: 'a' }, 3, Rate],
  [{ type: 'radio', prop: 'a', options }, 1, RadioChoice],
  [{ type: 'time-picker', prop: 'a' }, '2026-01-01 08:30', TimePicker],
  [{ type: 'day-picker', prop: 'a' }, '2026-01-01', DayPicker],
  [{ type: 'region-picker', prop: 'a' }, '江苏省-苏州市', RegionPicker],
  [{ type: 'address', prop: 'a' }, '澄湖路18号-东门', SelectAddress],
  [{ type: 'device-choose', prop: 'a', props: { showInputSelect: true } }, 'LL-004'],
  [{ type: 'base-select', prop: 'a', props: { selectList: options } }, [2], BaseSelect],
  [{ type: 'input-select', prop: 'a', props: { mode: 'tree', selectList: [{ id: 1 }] } }, [1], InputSelect],
  [{ type: 'input-select', prop: 'a', options: [{ text: '1' }] }, '1', OptionSelect],
  [{ type: 'image-uploader', prop: 'a' }, [file], ImageUploader, 'defaultImage', 'onOnUploaded'],
  [{ type: 'oss-uploader', prop: 'a' }, [file], OssUploader, 'defaultFiles', 'finished'],
  [{ type: 'vedio-uploader', prop: 'a' }, 'blob:1', VideoUploader, 'defaultSrc', 'chooseVideo'],
]

it.each(fields.filter(([, , widget]) => widget))(
  'binds %o',
  async (item, entered, widget, value = 'modelValue', result = 'update:modelValue') => {
    const { view } = show({}, [item])
    const field = view.getComponent(widget!) as VueWrapper
    if (result.startsWith('on')) (field.props() as Record<string, (value: unknown) => void>)[result]!(entered)
    else field.vm.$emit(result, entered)
    await flushPromises()
    expect(view.props('form')).toEqual({ a: entered })
    expect(field.props()).toMatchObject({ [value]: entered })
  },
)

it.each<unknown>([null, undefined, 1, '1'])('draws every widget over the value %j', async a => {
  vi.spyOn(console, 'warn').mockReturnValue()
  for (const [item] of fields) {
    // Kinds of fault are a list wherever they come from.
    if (item.type === 'outrepair-type') continue
    const { view } = show({ a }, [{ ...item, required: true }])
    expect(view.find('.control > *').exists(), item.type).toBe(true)
    if (item.type === 'radio') {
      const chosen = view.findAll('[role=radio]').map(radio => radio.attributes('aria-checked'))
      expect(chosen).toEqual([String(Boolean(a)), 'false'])
    }
  }
  expect(console.error).not.toHaveBeenCalled()
})

it.each<[FormItemConfig<Values, string>, right: unknown, ...unknown[]]>([
  ...fields,
  [{ type: 'page-own', prop: 'a' }, '主轴'],
])('tells a screen reader what is wrong with %o, until it is right', async (item, right) => {
  const slots = { tags: '<button class="tag" />', 'form-item': '<button class="own" />' }
  const { view, validate } = show({}, [{ ...item, required: '请补充此项' }], slots)
  const wrong = () => view.findAll('[aria-invalid=true]')
  validate()
  await flushPromises()
  expect(wrong()).toHaveLength(1)
  const [field] = wrong()
  expect(field!.element.matches('input, textarea, button:not(.tag), [role=radiogroup]')).toBe(true)
  expect(field!.classes('own')).toBe(item.type === 'page-own')
  expect(document.getElementById(field!.attributes('aria-describedby')!)?.textContent).toBe('请补充此项')

  view.props('form').a = right
  await flushPromises()
  expect(wrong()).toEqual([])
})

it('asks for what is missing in the hint where there is one, and of the rows on screen only', async () => {
  const form = reactive<Values>({})
  const items: FormItemConfig<Values, string>[] = [
    { type: 'input', prop: 'model', placeholder: '型号', required: '请输入型号' },
    { type: 'navigate-line', prop: 'type', placeholder: '请选择类型', required: true },
    { type: 'radio', prop: 'halt', options: [], required: '请选择是否停机' },
    { type: 'page-own', prop: 'system', hidden: true, required: true },
  ]
  const { view, validate, messages } = show(form, items)
  expect(validate()).toBe(false)
  await flushPromises()
  expect(view.get('input').attributes('placeholder')).toBe('请输入型号')
  expect(view.findAll('.missing')).toHaveLength(2)
  expect(messages()).toEqual(['请选择是否停机'])

  Object.assign(form, { model: 'CAK50', type: '车床', halt: 0 })
  await flushPromises()
  expect([validate(), view.find('.missing').exists(), messages()]).toEqual([true, false, []])
  await view.setProps({ items: [{ type: 'page-own', prop: 'system', required: true }] })
  expect(validate()).toBe(false)
})

it('goes on asking for what is missing when the page makes its items anew', async () => {
  const create = () => [{ type: 'category', prop: 'a', label: '类别', required: '请选择备件类别' }]
  const { view, validate, messages } = show({ a: '' }, create() as FormItemConfig[])
  expect(validate()).toBe(false)
  await view.setProps({ items: create() as FormItemConfig[] })
  expect(messages()).toEqual(['请选择备件类别'])
})

it('asks no longer for what another choice makes needless', async () => {
  const reason = { type: 'input', prop: 'a', placeholder: '请输入' } as const
  const { view, validate } = show({}, [{ ...reason, required: '请输入拒绝原因' }])
  expect(validate()).toBe(false)
  await view.setProps({ items: [{ ...reason, required: '请输入驳回原因' }] })
  expect(view.get('input').attributes('placeholder')).toBe('请输入驳回原因')
  await view.setProps({ items: [reason] })
  expect(view.get('input').attributes('placeholder')).toBe('请输入')
  expect(view.find('.invalid').exists()).toBe(false)
})

it('complains about a text when it is left, and until it is right', async () => {
  const rules = [{ pattern: /^1\d{10}$/, message: '手机号码不正确' }]
  const { view, messages } = show({ phone: '' }, [{ type: 'input', prop: 'phone', rules }])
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
  const [first, second] = [1, 2].map(() => show({}, [{ type: 'input', prop: 'a', required: '必填' }]))
  expect([first!.validate(), second!.validate()]).toEqual([false, false])
  await flushPromises()
  // Once, however many are wrong.
  expect(scrolled.mock.contexts).toEqual([first!.view.get('.form-row').element])
})

it('keeps the spoken note of a description in the form, too', async () => {
  const form = reactive<Values>({ voice: 'blob:1' })
  const { view } = show(form, [{ type: 'input-voiceArea', prop: 'text', voice: 'voice' }])
  const field = view.getComponent(CountVoiceArea)
  expect(field.props('defaultVoicePath')).toBe('blob:1')
  field.vm.$emit('getVoiceFilePath', '')
  expect(form.voice).toBe('')
})

it('says that what a field offers is on its way, got lost or is none, and asks for it again', async () => {
  vi.mocked(console.error).mockReturnValue()
  let answer: () => Promise<unknown> = () => Promise.reject(new Error('offline'))
  const source = usePageData(() => answer())
  const options = [{ label: '维护单', value: '2' }]
  const { view } = show({}, [{ type: 'radio', prop: 'a', options, source }])
  expect(view.find('.van-loading').exists()).toBe(true)
  await source.reload()
  expect(view.text()).toBe('加载失败，点击重试')
  answer = async () => []
  await view.get('button').trigger('click')
  await flushPromises()
  expect(view.text()).toBe('暂无可选项')
  answer = async () => options
  await source.reload()
  expect(view.text()).toBe('维护单')
})

it('takes away one form with a double tap, and not the next one as well', async () => {
  isIgnoringTaps.value = false
  const onRemove = vi.fn()
  const view = mount(PubForm<Values>, { props: { form: {}, items: [], title: '备件1', onRemove } })
  await view.get('[aria-label=删除备件1]').trigger('click')
  expect(onRemove).toHaveBeenCalledOnce()
  expect(isIgnoringTaps.value).toBe(true)
})
