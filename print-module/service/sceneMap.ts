import {printHost} from '../engine/host'
import {turns} from '../template-engine/turns'

/** Something that the phone remembers for each scene. */
export class SceneMap<Value> {
  /** Each write begins with what the last one has left. */
  private inTurn = turns()

  constructor(private key: string) {}

  async read(): Promise<Record<string, Value | undefined>> {
    return (await printHost().store.load(this.key)) ?? {}
  }

  set(scene: string, value?: Value) {
    return this.inTurn(async () => printHost().store.save(this.key, {...(await this.read()), [scene]: value}))
  }
}
