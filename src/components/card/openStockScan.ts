import type { StockDocument } from '@/common/api'
import type { stockKinds } from '@/common/constant'
import { openPage } from '@/router'

/** Goes on to carry a stock document out. */
export const openStockScan = (kind: keyof typeof stockKinds, document: StockDocument) =>
  kind === 'in'
    ? openPage('/pages/admin/spare/stock-in/scan', {
        stockId: document.stockInId,
        warehouseId: document.warehouseId,
        scanState: document.scanState,
      })
    : openPage('/pages/admin/spare/stock-out/scan', {
        stockId: document.stockOutId,
        warehouseId: document.warehouseId,
      })
