-- Where the money is stands in the order's status.
UPDATE orders SET close_reason = replace(close_reason, '，已原路退款', '');
