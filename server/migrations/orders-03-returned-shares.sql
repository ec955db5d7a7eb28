-- When the sale was undone. Such a share stays in the seller's list and counts in no sum.
ALTER TABLE earnings ADD COLUMN returned_at INTEGER;
-- The phone number that the money was sent to, without its middle. Empty until somebody has decided.
ALTER TABLE withdrawals ADD COLUMN sent_to TEXT NOT NULL DEFAULT '';

UPDATE withdrawals SET sent_to = coalesce(
  (SELECT substr(phone, 1, 3) || '****' || substr(phone, 8) FROM users WHERE users.id = user_id), '')
WHERE status != 'pending';
