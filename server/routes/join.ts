/*
 * Shows an invitation as a page, as a card in a chat and as a code to scan, and accepts it. All of
 * these find it by the token in the address. The page is one file, read at the start, in which
 * just the title is replaced for each invitation; what it says is fetched as JSON from
 * /invitation, and accepting is a POST to the page's own address.
 */
import {readFileSync} from 'node:fs'
import type {FastifyInstance} from 'fastify'
import sharp from 'sharp'
import {renderSVG} from 'uqr'
import {escaped} from '../docs/sheetPage'
import {outsideAddress} from '../outside/outsideAddress'
import {acceptInvitation, inviting, readInvitation} from '../people/invitations'
import type {House} from '../request/operation'
import {type Row, whenFree} from '../store/db'
import {sentBy} from '../store/sent'
import {addressOf} from './files'

const fileHere = (name: string) => readFileSync(new URL(name, import.meta.url))
const page = fileHere('join.html').toString()
const picture = fileHere('join.png')

type Invited = {Params: {token: string}}

/** Where the links of invitations lead. Whoever has one needs no session. */
export function joinRoutes(server: FastifyInstance, house: House) {
  /** Stands on the cards that invite. */
  server.get('/join/picture.png', (_request, reply) => reply.type('image/png').send(picture))

  server.get<Invited>('/join/:token', (request, reply) => {
    // Escaped, since it goes into both an element and a quoted attribute.
    const title = escaped(`${inviting(house, request.params.token)}邀请您加入`)
    // A chat shows it beside a link that was sent alone.
    const card = `<title>${title}</title>
  <meta property="og:title" content="${title}"><meta property="og:image" content="${addressOf(request)}join/picture.png">`
    // A function, because in a plain replacement string `$&` or `$'` within a name would be taken
    // as a pattern.
    return reply.type('text/html').send(page.replace('<title>邀请</title>', () => card))
  })

  /** The link itself, to be scanned from the inviting phone. */
  server.get<Invited>('/join/:token/code.png', async (request, reply) => {
    const code = renderSVG(
      `${outsideAddress({address: addressOf(request)})}join/${encodeURIComponent(request.params.token)}`,
      {
        pixelSize: 12,
      },
    )
    return reply.type('image/png').send(await sharp(Buffer.from(code)).png().toBuffer())
  })

  server.get<Invited>('/join/:token/invitation', async ({params}) => ({
    code: 0,
    msg: '',
    data: readInvitation(house, params.token),
  }))
  server.post<Invited>('/join/:token', async ({params, body}) => {
    // `params` comes last, so a `token` in the body can't take the place of the one in the
    // address.
    await whenFree(() => acceptInvitation(house, sentBy({...(body as Row), ...params})))
    return {code: 0, msg: ''}
  })
}
