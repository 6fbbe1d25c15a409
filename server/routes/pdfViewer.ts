import {readFileSync} from 'node:fs'
import {promisify} from 'node:util'
import {gzip} from 'node:zlib'
import {transform} from 'esbuild'
import type {FastifyInstance} from 'fastify'

/** As old as the browsers in which the app runs. */
const target = ['chrome100', 'safari15']

/** The viewer is written for newer browsers than the app: its programs are put into their language, with what they lack. */
async function forOlder(program: string) {
  const missing = await transform(readFileSync('src/platform/missing/index.ts', 'utf8'), {loader: 'ts', target})
  const {code} = await transform(readFileSync(program, 'utf8'), {target, minify: true})
  return promisify(gzip)(`{${missing.code}}\n${code}`)
}

/** Made when somebody first looks at a PDF, and kept. */
export function pdfViewerRoutes(server: FastifyInstance, folder: string) {
  for (const name of ['pdf.min.mjs', 'pdf.worker.min.mjs']) {
    let made: Promise<Buffer> | undefined
    server.get(`/pdfjs/legacy/build/${name}`, async (_request, reply) => {
      made ??= forOlder(`${folder}/legacy/build/${name}`).catch(error => {
        made = undefined
        throw error
      })
      reply.header('content-type', 'text/javascript').header('content-encoding', 'gzip')
      return reply.header('cache-control', 'public, max-age=86400').send(await made)
    })
  }
}
