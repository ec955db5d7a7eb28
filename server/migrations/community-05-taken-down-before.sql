-- Sold posts that a report took down were lost to their authors, like deleted ones. They come back as refused.
UPDATE post_versions SET status = 'rejected', is_taken_down = 1, reject_reason = '被举报'
WHERE status = 'published' AND post_id IN (
  SELECT posts.id FROM posts JOIN reports ON reports.type = 'post' AND item_id = posts.id
  WHERE reports.status = 'approved' AND deleted_at IS NOT NULL AND posts.user_id IS NOT NULL);

UPDATE posts SET deleted_at = NULL
WHERE user_id IS NOT NULL AND id IN (SELECT post_id FROM post_versions WHERE is_taken_down = 1 AND reject_reason = '被举报');
