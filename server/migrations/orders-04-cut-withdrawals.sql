-- What was asked for, where refunded sales have left less to send. NULL while the sum is as it was asked.
ALTER TABLE withdrawals ADD COLUMN asked_cents INTEGER;
