import type { MarkerTone } from '@/components/map/MapView.vue'

interface TrailState {
  title: string
  /** Behind the time on the map. */
  suffix: string
  tone?: MarkerTone
}

export const trailStates: Readonly<Record<number, TrailState | undefined>> = {
  1: { title: '工作上线', suffix: '上线', tone: 'blue' },
  2: { title: '休息下线', suffix: '下线', tone: 'coral' },
  3: { title: '移动', suffix: '' },
}
