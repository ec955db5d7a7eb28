-- People ask charts about these too, as victims or by chance: "孩子办证入学", "借了高利贷".
UPDATE forbidden_words SET names_only = 1
WHERE word IN ('办证', '刷单', '高利贷', '洗钱', '毒品', '冰毒', '海洛因', '假币', '嫖娼', '博彩');
