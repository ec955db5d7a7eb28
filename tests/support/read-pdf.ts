import { create } from 'fontkit'
import { inflateSync } from 'node:zlib'

/** What a reader of the document can copy out of it, and the font that it brings. */
export function readPdf(bytes: Buffer) {
  const streams = [...bytes.toString('latin1').matchAll(/stream\n(.*?)\nendstream/gs)].map(([, packed]) =>
    inflateSync(Buffer.from(packed!, 'latin1')),
  )
  const texts = streams.map((stream) => stream.toString('latin1'))
  const letters = new Map(
    texts.flatMap((text) =>
      [...text.matchAll(/<(\w{4})> <(\w+)>/g)].map(([, code, units]) => [
        code,
        Buffer.from(units!, 'hex').swap16().toString('utf16le'),
      ]),
    ),
  )
  const lines = texts.flatMap((text) => [...text.matchAll(/<(\w+)> Tj/g)].map(([, codes]) => codes!))
  return {
    text: lines
      .map((codes) =>
        codes
          .match(/\w{4}/g)!
          .map((code) => letters.get(code))
          .join(''),
      )
      .join('\n'),
    font: create(streams.find((stream) => stream.readUInt32BE() === 0x00010000)!),
  }
}
