/* The Bluetooth of the browser, as far as the app uses it. The devices around are the sandbox's, and HTTP is the air. */
;(() => {
  const air = '/sandbox/bluetooth'
  // Copies the fields onto a plain Event, so listeners read event.device or event.uuids directly.
  const event = (name, fields) => Object.assign(new Event(name), fields)

  class Characteristic extends EventTarget {
    /**
     * The service leads back to its device, whose id writeValueWithResponse needs for the address.
     */
    constructor(service, uuid, properties) {
      super()
      Object.assign(this, { service, uuid, properties })
    }
    async getDescriptors() {
      return []
    }
    /**
     * Nothing to switch on: frames are dispatched from the moment the device connects.
     */
    async startNotifications() {}
    async stopNotifications() {}
    async writeValueWithResponse(value) {
      const { ok } = await fetch(`${air}/${this.service.device.id}`, { method: 'POST', body: value })
      if (!ok) throw new Error('GATT operation failed')
    }
  }

  class Device extends EventTarget {
    /**
     * Aborts the request that stands for the open connection; each connect puts a new one here.
     */
    #line

    constructor({ id, name, service, write, notify }) {
      super()
      this.id = id
      this.name = name
      // Made before the characteristics, which refer to it, and given its methods after them.
      const primary = { uuid: service, device: this }
      const characteristics = [
        new Characteristic(primary, write, { write: true }),
        new Characteristic(primary, notify, { notify: true }),
      ]
      primary.getCharacteristics = async () => characteristics
      primary.getCharacteristic = async uuid => characteristics.find(one => one.uuid === uuid)
      this.gatt = {
        // Index 1 is the notifying characteristic, so the order of the array matters.
        connect: () => this.#connect(characteristics[1]),
        // Aborting makes the pending read fail, and the catch in #connect then reports the
        // disconnection.
        disconnect: () => this.#line?.abort(),
        getPrimaryServices: async () => [primary],
        getPrimaryService: async () => primary,
      }
    }

    async #connect(output) {
      this.#line = new AbortController()
      const { ok, body } = await fetch(`${air}/${this.id}`, { signal: this.#line.signal })
      if (!ok) throw new Error('Connection failed')
      // Not awaited: connecting is done once the answer has begun, while frames go on arriving.
      void this.#listen(body, output).catch(() => this.dispatchEvent(event('gattserverdisconnected')))
    }

    /** Each frame comes as a line of hexadecimal digits. */
    async #listen(body, output) {
      const reader = body.pipeThrough(new TextDecoderStream()).getReader()
      for (let text = ''; ;) {
        const { done, value } = await reader.read()
        // An ended stream counts as a lost device and takes the same way out as an abort.
        if (done) throw new Error('Out of reach')
        const lines = (text + value).split('\n')
        // A chunk may end within a line: "01ff\n02" yields the frame 01ff and keeps "02" for the
        // next chunk.
        text = lines.pop()
        for (const line of lines.filter(Boolean)) {
          const bytes = Uint8Array.from(line.match(/../g), digits => parseInt(digits, 16))
          output.value = new DataView(bytes.buffer)
          output.dispatchEvent(event('characteristicvaluechanged'))
        }
      }
    }
  }

  // One Device per id across scans, so listeners and an open connection stay with the same object.
  const devices = new Map()

  class Bluetooth extends EventTarget {
    async getAvailability() {
      return true
    }
    async requestLEScan() {
      // stop only clears the flag, which is checked before each advertisement and before the next
      // round.
      const scan = { active: true, stop: () => (scan.active = false) }
      const listen = async () => {
        const around = await fetch(air).then(answer => answer.json())
        for (const one of around) {
          if (!scan.active) return
          if (!devices.has(one.id)) devices.set(one.id, new Device(one))
          const found = { device: devices.get(one.id), uuids: [one.service] }
          this.dispatchEvent(event('advertisementreceived', found))
        }
        setTimeout(() => scan.active && listen().catch(scan.stop), 1000)
      }
      // Waits for the first round, so a failing request rejects the scan; a failure in later
      // rounds just stops it.
      await listen()
      return scan
    }
  }
  Object.defineProperty(navigator, 'bluetooth', { value: new Bluetooth(), configurable: true })
})()
