import type { Database } from 'better-sqlite3'

/**
 * Tells somebody what he has to know, as a line of the customer service: its button shows him that there is something
 * new. What several occasions tell reaches him once.
 */
export function tellByService(
  db: Database,
  userId: number,
  content: string,
  { now, isOnce = false }: { now: number; isOnce?: boolean },
): void {
  // Whoever answers opens the conversation for the agents.
  // Whose account is gone hears nothing.
  db.prepare(
    `INSERT OR IGNORE INTO support_conversations (user_id, status) SELECT id, 'closed' FROM users WHERE id = ?`,
  ).run(userId)
  db.prepare(
    `INSERT INTO support_messages (conversation_id, sender, type, content, created_at)
     SELECT id, 'agent', 'text', @content, @now FROM support_conversations WHERE user_id = @userId
       AND NOT (@isOnce AND EXISTS (SELECT 1 FROM support_messages WHERE conversation_id = support_conversations.id
         AND sender = 'agent' AND content = @content))`,
  ).run({ userId, content, now, isOnce: isOnce ? 1 : 0 })
}
