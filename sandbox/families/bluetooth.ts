/*
 * Simulates two vibration collectors over HTTP: one route lists those free to connect, a GET
 * stream per device sends its frames out as lines of hex, and a POST to the same address hands
 * bytes in. The `leave` callback of a device is the shared state. While it is set the device
 * counts as connected, which hides it from the list, refuses a second stream and lets writes
 * through. The control page ends a connection by calling the same callback.
 */
import { streamText } from 'hono/streaming'
import { collectorService } from '@/components/collector/frames'
import type { Backend } from '../backend'
import { createCollector } from '../collector'
import { actionButton, table } from '../controlPage'
import { refuse } from '../envelope'

/**
 * Puts the part's digit into the first block of the UUID, so part 2 turns 6e400001 into 6e400002.
 * Lower-casing comes first so that the replacement matches however the constant is written.
 */
const serviceOf = (part: number) => collectorService.toLowerCase().replace('6e400001', `6e40000${part}`)

/** The devices around the phone, which `webBluetooth.js` brings to the browser. */
export function bluetooth({ app, control }: Backend) {
  const around = [
    { id: 'E4:1C:7A:30:00:7B', collector: createCollector('TMS-VIB-0123') },
    { id: 'E4:1C:7A:30:00:CF', collector: createCollector('TMS-VIB-0207') },
  ].map(device => ({ ...device, leave: undefined as (() => void) | undefined }))
  const find = (id?: string) => around.find(device => device.id === id)

  // A device that is connected doesn't advertise.
  app.get('/bluetooth', context =>
    context.json(
      around
        .filter(({ leave }) => !leave)
        .map(({ id, collector }) => ({
          id,
          name: collector.name,
          service: serviceOf(1),
          write: serviceOf(2),
          notify: serviceOf(3),
        })),
    ),
  )
  app.get('/bluetooth/:id', context => {
    const device = find(context.req.param('id'))
    // An unknown id and a device that already has a stream get the same 409.
    if (!device || device.leave) return context.body(null, 409)
    return streamText(context, async line => {
      // The stream stays open while this promise is pending. The client's abort or `lose` resolves
      // it, and the lines after it then make the device connectable again.
      await new Promise<void>(leave => {
        device.leave = leave
        line.onAbort(leave)
        device.collector.connect(frame => void line.writeln(Buffer.from(frame).toString('hex')))
      })
      device.leave = undefined
      device.collector.connect(undefined)
    })
  })
  app.post('/bluetooth/:id', async context => {
    const device = find(context.req.param('id'))
    if (!device?.leave) return context.body(null, 409)
    device.collector.receive(new Uint8Array(await context.req.arrayBuffer()))
    return context.body(null, 204)
  })

  control({
    key: 'bluetooth',
    title: '振动采集器',
    render: () =>
      table(
        ['名称', '蓝牙地址', '采样频率', '连接', ''],
        around.map(({ id, collector, leave }) => [
          collector.name,
          id,
          `${collector.freq}Hz`,
          leave ? '已连接' : '未连接',
          leave ? actionButton('bluetooth/lose', '断开', { id }) : '',
        ]),
      ),
    actions: {
      /** Without a name whichever is connected. */
      lose({ id }) {
        // Without an id the first connected device of `around` is taken.
        const device = around.find(one => one.leave && (!id || one.id === id)) ?? refuse('采集器没有连接')
        device.leave!()
        return `${device.collector.name}已断开`
      },
    },
  })
}
