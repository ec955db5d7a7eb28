-- Answers used to draw on cases of other people than the note speaks of. Nothing tells which of them were so.
UPDATE note_ai_tasks SET sources = '[]';

-- Outlines listed them in a section of their own, with another one behind it.
UPDATE note_ai_tasks
SET response = substr(response, 1, instr(response, '## 相近的案例') - 1)
  || substr(response, instr(response, '## 相近的案例') + instr(substr(response, instr(response, '## 相近的案例') + 1), '## '))
WHERE made_by = 'rules' AND instr(response, '## 相近的案例') AND instr(substr(response, instr(response, '## 相近的案例') + 1), '## ');
