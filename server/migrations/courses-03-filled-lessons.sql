-- A lesson counts once there is something in it: nobody pays for titles alone.
DROP TRIGGER lessons_counted_at_first;
DROP TRIGGER lessons_counted_anew;

CREATE TRIGGER lessons_counted_at_first AFTER INSERT ON courses BEGIN
  UPDATE courses SET lesson_count =
    (SELECT count(*) FROM json_each(new.chapters) AS chapter, json_each(chapter.value, '$.lessons') AS lesson
     WHERE trim(coalesce(lesson.value ->> 'videoUrl', '') || coalesce(lesson.value ->> 'content', '')) != '')
  WHERE id = new.id;
END;

CREATE TRIGGER lessons_counted_anew AFTER UPDATE OF chapters ON courses BEGIN
  UPDATE courses SET lesson_count =
    (SELECT count(*) FROM json_each(new.chapters) AS chapter, json_each(chapter.value, '$.lessons') AS lesson
     WHERE trim(coalesce(lesson.value ->> 'videoUrl', '') || coalesce(lesson.value ->> 'content', '')) != '')
  WHERE id = new.id;
END;

UPDATE courses SET chapters = chapters;
