import {existsSync, globSync, readFileSync, renameSync, writeFileSync} from 'node:fs'
import {gzipSync} from 'node:zlib'
import staticFiles from '@fastify/static'
import type {FastifyInstance} from 'fastify'
import {pdfViewerRoutes} from './pdfViewer'

const packageFolder = (name: string) => `${process.cwd()}/node_modules/${name}`

/** The built app, and what its PDF viewer loads. */
export async function appRoutes(server: FastifyInstance, root: string) {
  const isBuilt = existsSync(`${root}/index.html`)
  if (isBuilt) {
    compress(root)
    await server.register(staticFiles, {
      root,
      preCompressed: true,
      // A file's name changes with its content, except for the page itself.
      setHeaders: (reply, path) => {
        if (/\/(_expo|assets)\//.test(path)) reply.header('cache-control', 'public, max-age=31536000, immutable')
      },
    })
  }
  pdfViewerRoutes(server, packageFolder('pdfjs-dist'))
  await server.register(staticFiles, {root: packageFolder('pdfjs-dist'), prefix: '/pdfjs/', decorateReply: false})
  // The app's own addresses (/ProductionPlanEditScreen) all open its one page. A file that isn't there, such as a script
  // of an older version or a picture, is gone.
  server.setNotFoundHandler((request, reply) =>
    request.method === 'GET' && isBuilt && !/^\/(_expo|assets|updates)\/|^[^?]*\.\w+(\?|$)/.test(request.url)
      ? reply.sendFile('index.html')
      : reply.code(404).send({code: -404, msg: '没有这个地址'}),
  )
}

/** Phones in the workshop have a slow network: a quarter of the bytes. */
function compress(root: string) {
  for (const program of globSync([`${root}/_expo/**/*.js`, `${root}/assets/**/*.wasm`])) {
    if (existsSync(`${program}.gz`)) continue
    // Whole or not at all: it would be served for good.
    const begun = `${program}.${process.pid}`
    writeFileSync(begun, gzipSync(readFileSync(program)))
    renameSync(begun, `${program}.gz`)
  }
}
