import { get } from '../operation'

export { querySpareTabsList as getProductWarehouseList } from './spareWarehouse'

export interface WarehouseCamera {
  /** Serial number of the camera at the cloud-camera service. */
  cameraCode: string
  cameraName: string
  warehouseName?: string
}

export const getQueryCamerasAll = get<WarehouseCamera[]>(
  '/system-product/app/productWarehouse/cameras/queryCamerasAll',
)
/** Opens the cloud-camera service's player. */
export const getVideoToken = get<{ accessToken: string }>('/system-product/video/app/getVideoToken')
