import { mount } from '@vue/test-utils'
import { createPinia } from 'pinia'
import { expect, it } from 'vitest'
import { defineComponent, ref } from 'vue'
import PopupContainer from '@/components/popup/PopupContainer.vue'
import { feedback } from '@/runtime'
import UniPopupTree from './UniPopupTree.vue'

const treeNone = [
  {
    locationId: 1,
    locationName: '主仓库',
    children: [
      { locationId: 11, locationName: 'A区', children: [{ locationId: 111, locationName: 'A区1架' }] },
    ],
  },
  {
    locationId: 2,
    locationName: '线边库',
    isCheck: false,
    children: [{ locationId: 21, locationName: '一线' }],
  },
]
const fields = { label: 'locationName' }

function open(props: object = {}) {
  const tree = mount(UniPopupTree, {
    props: { treeNone, props: fields, keyValue: 'locationId', ...props },
    global: { plugins: [createPinia()] },
  })
  const tap = (selector: string, name: string) =>
    tree
      .findAll(selector)
      .find(element => element.text() === name || element.attributes('aria-label') === name)!
      .trigger('click')
  const confirm = async () => {
    await tap('.bottom-button button', '确定')
    return tree.emitted<[Record<string, unknown>[]]>('confirm')!.at(-1)![0]
  }
  return {
    tree,
    confirm,
    enter: (name: string) => tap('.node', name),
    mark: (name: string) => tap('.mark', name),
  }
}

it('answers an inner node with its children and the way to it', async () => {
  const { enter, mark, confirm } = open()
  await enter('主仓库')
  await mark('A区')
  const [node, ...others] = await confirm()
  expect(others).toEqual([])
  expect(node).toMatchObject({ locationId: 11, children: [{ locationId: 111 }], path: [{ locationId: 1 }] })
  expect((node!.path as object[])[0]).toEqual({ locationId: 1, locationName: '主仓库' })
})

it('opens at the node picked before, whose key may be a text', async () => {
  const { tree, confirm } = open({ checkList: [{ locationId: '111' }] })
  expect(tree.findAll('li').map(row => row.text())).toEqual(['A区1架'])
  expect(await confirm()).toMatchObject([{ locationId: 111 }])
})

it('picks several nodes over the levels, but none that is marked as unpickable', async () => {
  const { tree, enter, mark, confirm } = open({ props: { ...fields, multiple: true } })
  expect(tree.findAll('.mark')).toHaveLength(1)
  await mark('主仓库')
  await enter('线边库')
  await enter('一线')
  expect((await confirm()).map(node => node.locationName)).toEqual(['主仓库', '一线'])
})

it('finds nodes of every level', async () => {
  const { tree, enter, confirm } = open()
  await tree.get('input').setValue('1架')
  expect(tree.findAll('li').map(row => row.text())).toEqual(['A区1架 主仓库-A区'])
  await enter('A区1架 主仓库-A区')
  expect(await confirm()).toMatchObject([{ locationId: 111 }])
})

it('takes an opened branch for no choice', async () => {
  const { tree, enter } = open()
  await enter('主仓库')
  await tree.get('.bottom-button button').trigger('click')
  expect(feedback.toast!.text).toBe('请选择')
  expect(tree.emitted('confirm')).toBeUndefined()
})

it('lets a choice be taken back', async () => {
  const { mark, confirm } = open({ props: { ...fields, multiple: true }, checkList: [{ locationId: 11 }] })
  await mark('A区')
  expect(await confirm()).toEqual([])
})

it('forgets a choice that was not confirmed', async () => {
  const show = ref(true)
  const page = mount(
    defineComponent({
      components: { PopupContainer, UniPopupTree },
      setup: () => ({ show, treeNone, fields }),
      template: `<PopupContainer v-model:show="show" type="bottom">
        <UniPopupTree :tree-none="treeNone" :props="fields" key-value="locationId" />
      </PopupContainer>`,
    }),
  )
  await page.get('.mark').trigger('click')
  expect(page.findAll('.chosen')).toHaveLength(1)
  await page.get('.close').trigger('click')
  expect(show.value).toBe(false)
  show.value = true
  await page.vm.$nextTick()
  expect(page.findAll('.chosen')).toHaveLength(0)
})
