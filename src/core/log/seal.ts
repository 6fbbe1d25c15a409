import {toBase64} from '@exodus/bytes/base64.js'
import {cbc} from '@noble/ciphers/aes.js'
import {utf8ToBytes} from '@noble/ciphers/utils.js'

export const seal = (text: string, key: string, iv: string) =>
  toBase64(cbc(utf8ToBytes(key), utf8ToBytes(iv)).encrypt(utf8ToBytes(text)))
