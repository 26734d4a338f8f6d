import type { HomeStatistic } from '@/common/api'
import { outRepairStatusEnu, repairStatusEnu } from '@/common/constant'
import type { Figure } from '@/components/card/FigureRow.vue'
import { openPage, type PageKey, type QueryParams } from '@/router'

const figure = (label: string, count: number | undefined, page: PageKey, query?: QueryParams): Figure => ({
  label,
  count,
  click: () => void openPage(page, query),
})

const outside = outRepairStatusEnu
const inside = repairStatusEnu

/** The orders behind a number: their states outside the companies and within. */
const finished = {
  states: [outside.complete, outside.timeout, outside.repair_fail, outside.cancel].join(),
  innerStates: [inside.completed, inside.timeout].join(),
}
const unfinished = {
  states: [
    outside.wait_repair,
    outside.wait_receive,
    outside.repairing,
    outside.wait_rectify,
    outside.rectifying,
    outside.transferring,
    outside.wait_check,
    outside.complete_warranty,
    outside.timeout_warranty,
    outside.hang,
  ].join(),
  innerStates: [inside.running, inside.accepting, inside.assigning, inside.pending, inside.hang].join(),
}

/** The numbers of the platform, each with the way to what was counted. Before the answer they are unknown, not 0. */
export function homeFigures(statistic?: Partial<HomeStatistic>) {
  const count = (field: keyof HomeStatistic) => statistic && Number(statistic[field] ?? 0)
  const { repOrderRepairingNum, repOrderWaitRepairNum } = statistic ?? {}
  return {
    totals: [
      figure('接入企业', count('companyNum'), 'adminCompanyList'),
      figure('接入设备', count('deviceNum'), 'adminDeviceList'),
      figure('监控设备', count('monitorOnlineNum'), 'adminWatchDevice'),
    ],
    sections: [
      {
        title: '维修工单',
        figures: [
          figure('已完结', count('repOrderFinishedNum'), 'adminOutRepairList', finished),
          figure(
            '未完结',
            // One of the two numbers alone would mislead.
            statistic && (Number(repOrderRepairingNum) + Number(repOrderWaitRepairNum) || 0),
            'adminOutRepairList',
            unfinished,
          ),
        ],
      },
      {
        title: '维修资源',
        figures: [
          figure('维修团队', count('repairTeamNum'), 'adminRepairTeam'),
          figure('维修人员', count('repUserNum'), 'adminRepairmen'),
        ],
      },
    ],
  }
}

/** How much business there is in each province: companies of every kind, and repair teams. */
export const provinceValues = (provinces: Partial<HomeStatistic>['provinces'] = []) =>
  provinces.map(({ provinceCode, companyNum, trialCompanyNum, personalCompanyNum, outRepairTeamNum }) => ({
    code: provinceCode,
    value: [companyNum, trialCompanyNum, personalCompanyNum, outRepairTeamNum].reduce(
      (sum, count) => sum + Number(count ?? 0),
      0,
    ),
  }))
