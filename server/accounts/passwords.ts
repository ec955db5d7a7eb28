import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto'
import type { Call } from '../frame/call.ts'
import { createQueue } from '../frame/turns.ts'

/** 32 MB and about 0.1 s for each guess. Stored beside the hash, so that a later version can raise it. */
const cost = 32_768

/** One at a time for each client: hundreds at once would keep all files waiting too, which the same threads read. */
const inLine = createQueue()

const derive = (password: string, salt: Buffer, N: number) =>
  new Promise<Buffer>((done, fail) =>
    scrypt(password.normalize('NFKC'), salt, 32, { N, maxmem: 256 * N * 8 }, (error, key) =>
      error ? fail(error) : done(key),
    ),
  )

/** "scrypt$cost$salt$key" */
export async function hashPassword({ client }: Call, password: string): Promise<string> {
  const salt = randomBytes(16)
  const key = await inLine(client, () => derive(password, salt, cost))
  return ['scrypt', cost, salt.toString('base64url'), key.toString('base64url')].join('$')
}

/** Takes as long for an account without a password, or without an account: the time would tell who is a user. */
export async function isPassword(
  { client }: Call,
  password: string,
  stored: string | null,
): Promise<boolean> {
  const [, usedCost, salt = '', key = ''] = (stored ?? `scrypt$${cost}$AAAA$`).split('$')
  const expected = Buffer.from(key, 'base64url')
  const given = await inLine(client, () => derive(password, Buffer.from(salt, 'base64url'), Number(usedCost)))
  return expected.length === given.length && timingSafeEqual(expected, given)
}
