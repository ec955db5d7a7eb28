import { routePath } from 'hono/route'
import { badField, type Call } from './call.ts'

const keptMs = 30 * 86_400_000

/**
 * Makes what a form asks for, once, however often the form comes: the answer to an earlier try may have got lost. The
 * page gives each new thing a `formKey` of its own and keeps it until it has read an answer. A person corrects what he
 * wrote before he tries again; `renew` brings what is there already to what he sent last. When that answers false,
 * nothing is there any more, and it is made anew.
 */
export function answerOnce<Made>(call: Call, make: () => Made, renew?: (made: Made) => unknown): Made {
  const { body, db, viewer, now, raw } = call
  const { formKey } = body
  if (formKey === undefined) return make()
  if (typeof formKey !== 'string' || !/^[\w-]{8,64}$/.test(formKey)) throw badField('表单编号')
  const owner = viewer?.id ?? null
  // With the key of another kind of form, the id of what that made would name something of somebody else.
  const key = `${formKey} ${routePath(raw)}`
  return db.transaction(() => {
    const answered = db
      .prepare('SELECT answer FROM answered_forms WHERE coalesce(user_id, 0) = ? AND form_key = ?')
      .pluck()
      .get(owner ?? 0, key) as string | undefined
    if (answered !== undefined) {
      const made = JSON.parse(answered) as Made
      if (renew?.(made) !== false) return made
    }
    const made = make()
    db.prepare('DELETE FROM answered_forms WHERE at < ?').run(now() - keptMs)
    db.prepare('INSERT OR REPLACE INTO answered_forms VALUES (?, ?, ?, ?)').run(
      owner,
      key,
      JSON.stringify(made ?? null),
      now(),
    )
    return made
  })()
}
