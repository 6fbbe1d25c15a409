/*
 * Answers a phone's request with the update that its headers select, or with an empty 204 when
 * there is none, and serves the contents of the same folder beneath /updates/.
 */
import {mkdirSync} from 'node:fs'
import staticFiles from '@fastify/static'
import type {FastifyInstance} from 'fastify'
import {readUpdate} from '../outside/updates'

/** Newer code for phones, by the open protocol that they ask with, and whatever package lies beside it. */
export async function updateRoutes(server: FastifyInstance, folder: string) {
  server.get('/updates', ({headers}, reply) => {
    // Without the header the text is "undefined", which doesn't match, so deployment stays
    // undefined.
    const [, deployment] = /\bdeployment="([^"]*)"/.exec(String(headers['expo-extra-params'])) ?? []
    const update = readUpdate(folder, {
      platform: String(headers['expo-platform']),
      runtimeVersion: String(headers['expo-runtime-version']),
      deployment,
    })
    reply.headers({
      'expo-protocol-version': 1,
      'expo-sfv-version': 0,
      'cache-control': 'private, max-age=0',
    })
    if (!update) return reply.code(204).send()
    return reply
      .headers({'content-type': 'application/expo+json', 'expo-signature': `sig="${update.signature}", keyid="root"`})
      .send(update.manifest)
  })
  // With recursive, the folder itself is created too, and a second start doesn't fail on what
  // exists.
  mkdirSync(`${folder}/files`, {recursive: true})
  await server.register(staticFiles, {
    root: folder,
    prefix: '/updates/',
    decorateReply: false,
    preCompressed: true,
    setHeaders: (reply, path) => {
      // 31536000 seconds are 365 days, so a file here must not change under its name.
      if (path.startsWith(`${folder}/files`)) reply.header('cache-control', 'public, max-age=31536000, immutable')
    },
  })
}
