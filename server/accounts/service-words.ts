import type { Database } from 'better-sqlite3'

/**
 * Tells somebody what he has to know and didn't ask about, as a line of the customer service: its button shows him that
 * there is something new. The same words reach him once, however often they are said.
 */
export function tellByService(db: Database, userId: number, content: string, now: number): void {
  // Whoever answers opens the conversation for the agents.
  db.prepare(`INSERT OR IGNORE INTO support_conversations (user_id, status) VALUES (?, 'closed')`).run(userId)
  db.prepare(
    `INSERT INTO support_messages (conversation_id, sender, type, content, created_at)
     SELECT id, 'agent', 'text', @content, @now FROM support_conversations WHERE user_id = @userId
       AND NOT EXISTS (SELECT 1 FROM support_messages WHERE conversation_id = support_conversations.id
         AND sender = 'agent' AND content = @content)`,
  ).run({ userId, content, now })
}
