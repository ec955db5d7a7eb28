-- Forms once sent back what the app calls users without a name, which shows strangers the end of their phone.
UPDATE users SET nick_name = NULL WHERE nick_name = '用户' || substr(phone, -4);
