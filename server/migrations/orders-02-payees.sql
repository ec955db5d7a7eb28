-- Whom to send the money to when his account is gone. Empty again once that is decided.
ALTER TABLE withdrawals ADD COLUMN payee TEXT NOT NULL DEFAULT '';
ALTER TABLE balance_refunds ADD COLUMN payee TEXT NOT NULL DEFAULT '';
