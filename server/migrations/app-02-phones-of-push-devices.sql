-- As the app names itself with each request, so that a login finds the row of its phone. Null from older apps.
ALTER TABLE push_devices ADD COLUMN device TEXT;
CREATE INDEX push_devices_by_device ON push_devices (device);
