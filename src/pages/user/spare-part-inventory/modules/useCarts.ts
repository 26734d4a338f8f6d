import { computed, reactive, type Ref } from 'vue'
import type { Id, Warehouse, WarehouseSpare } from '@/common/api'

export interface CartLine extends WarehouseSpare {
  num: number
  /** Goes out with the next request. */
  checked: boolean
}

/** What the person takes, with a cart for each store: only the open one's is shown and sent. */
export function useCarts(store: Ref<Warehouse | undefined>) {
  const carts = reactive<Record<Id, CartLine[]>>({})

  const lines = computed({
    get: () => carts[store.value?.warehouseId ?? ''] ?? [],
    set(left) {
      if (store.value) carts[store.value.warehouseId] = left
    },
  })
  const chosen = computed(() => lines.value.filter(({ checked }) => checked))

  const find = ({ productId }: WarehouseSpare) =>
    lines.value.find(line => String(line.productId) === String(productId))

  /** A spare whose number has changed is wanted again. */
  function setNum(spare: WarehouseSpare, num: number) {
    const present = find(spare)
    const line = { ...spare, num, checked: true }
    if (!num) lines.value = lines.value.filter(one => one !== present)
    else if (present) Object.assign(present, line)
    else lines.value = [...lines.value, line]
  }

  return {
    carts,
    lines,
    chosen,
    numOf: (spare: WarehouseSpare) => find(spare)?.num ?? 0,
    setNum,
    remove(gone: readonly CartLine[]) {
      lines.value = lines.value.filter(line => !gone.includes(line))
    },
  }
}
