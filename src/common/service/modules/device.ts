import * as api from '@/common/api'
import { deviceStatusEnu } from '@/common/constant'
import { listed, withoutSpinner } from '../operation'

/** The devices in use, in the order of their names. */
export const getDeviceList = withoutSpinner(
  listed((query: api.DeviceQuery) =>
    api.getDeviceList({
      state: deviceStatusEnu.enable,
      xfields: 'device_name,da.created_time',
      xorders: 'desc,desc',
      ...query,
    }),
  ),
)
