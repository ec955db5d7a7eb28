/**
 * What the members of a chart are called for a reader. A text in Chinese speaks for itself, a bare number doesn't: one
 * whose member stands neither here nor has a Chinese name isn't told.
 */
const named = `
castDate:起盘日期 castTime:起盘时刻 dateStr:时间 dateDisplay:时间 solar:时间 solarDate:公历 lunarDate:农历
lunarText:农历 jieqi:节气 jieqiDisplay:节气 sizhu:四柱 sizhuDisplay:四柱 ganZhi:四柱 ganzhi:干支 kongWang:空亡
kongwang:空亡 kongSummary:空亡 isKong:落空 yueJiang:月将 yuejiang:月将 zhanShi:占时 maXing:马星 ju:局 zhiFu:值符
zhiShi:值使 shensha:神煞 shenSha:神煞 yuePo:月破 guaShen:卦身 chars:用字 characters:用字
signNumber:签号

benGua:本卦 huGua:互卦 bianGua:变卦 cuoGua:错卦 zongGua:综卦 benGuaName:本卦 huGuaName:互卦 bianGuaName:变卦
dongYao:动爻 moving:动爻 inner:内卦数 outer:外卦数 guaciText:卦辞 yaociList:爻辞 liuYao:六爻 yaoDisplay:六爻
liuShen:六神 category:所问 matterKind:所问 topic:所问 scene:场合 sceneName:场合 currentResult:所选时辰 yongShen:用神 hexName:卦名 sourceHex:本卦 targetHex:之卦 xiantian:先天卦 houtian:后天卦 age:虚岁 dayun:大运（前六段走先天卦，后六段走后天卦） ageStart:起岁 ageEnd:止岁 period:行运
yuantang:元堂爻 nextHex:变卦

siKe:四课 shang:上神 xia:下神 sanChuan:三传 chuChuan:初传 zhongChuan:中传 moChuan:末传 sanChuanLiuQin:三传六亲
tianJiang:天将 keTi:课体 keTiNames:课体 keti:课体 siwei:四位 yingqi:应期 yongYaoQushi:用爻 patterns:格局

love:感情 work:工作 money:钱财 people:像这样的人 timing:时机 do:怎么做 isReversed:逆位 combos:相邻的牌 strengths:长处
blindspots:盲点 stress:压力下 communication:沟通 loveNeeds:合适的伴侣 growth:可以练习 problems:容易出的问题
functions:心智功能 members:依次为 careers:适合的工作 bestMatch:最合得来 goodMatch:也合得来 traits:特点
leftPct:前者占 rightPct:后者占 mbtiType:类型 score:分数 totalScore:总分 average:平均分 level:程度

positions:星 houses:十二宫 houseSystem:分宫 aspects:相位 chongBranch:冲 heBranch:合 minggong:命宫 shixiang:事项 yuanjin:远近 zaiE:灾厄 dili:方位 xingge:性格
shiwu:失物 hunyin:婚姻
timeMinggong:刻命 fangwei:方位 changso:场所 ji:吉 xiong:凶 jibing:留意身体 shengxiao:生肖 wuxing:五行 xiyong:喜用
jishen:忌 lackWuxing:缺 shenQiangRuo:强弱 zongGe:总格 renGe:人格 diGe:地格 nominalAge:虚岁
currentAge:虚岁 isJi:吉 lastPair:末两位 tea:茶饮 food:宜食 diet:食疗 caution:易感 climate:气候 curFortuneStep:运步
curQiStep:气步 fortune:岁运 primary:主体质 secondary:兼有 innateResult:先天体质 currentAnalysis:今年的运气
relation:关系 celestial:司天 terrestrial:在泉 currentHostFortune:主运
currentGuestFortune:客运 currentHostQi:主气 currentGuestQi:客气 currentOverlay:加临 yunZheng:运政 zodiac:生肖 bazi:八字
sound:音韵 hexagram:卦象 shuli:数理 constellation:星座 sanhe:三合 liuhe:六合 sanHui:三会 xiChong:相冲 xiangHai:相害
yueLing:月令 suggestions:建议 names:名字 distance:距离 goodDays:两人都宜的日子 today:今日 calendar:日历 ring:二十七宿
gan:天干 zhi:地支 dizhi:地支 branch:地支 liuqin:六亲 liushen:六神 markers:落在此宫的 element:五行 status:状态 starElement:值星五行
monthGeneral:月将 season:季节 dayPosition:日位 useStar:用星 bodyElement:体 useElement:用 relationship:体用
gua:卦 bagua:八卦 gong:卦宫 palace:宫位 guaXing:卦型 symbol:卦象 yinyang:阴阳 branches:地支 bing:身体
dayStem:日干 dayWuxing:日主五行 dayGan:日主 hourZhi:时支 hourBranch:时辰 yearGanzhi:年柱 monthGanzhi:月柱
dayGanzhi:日柱 hourGanzhi:时柱 ganzhiDay:日柱 xunshou:旬首 sidaKongwang:四大空亡 chuanMethod:取传法 chuanSubType:课名
liurenDayYinYang:占日阴阳 liurenTiangangBase:起天罡 liurenGeneral:值将 tiangangResult:天罡 tiangangLostDirection:失物方向
mansion:值日宿 qin:星禽
family:宿位 luck:吉凶 jixiong:吉凶 fortuneLabel:吉凶 toneLabel:宜忌
levels:三次所得 lunarDisplay:农历 dominantElement:最多的元素 surname:姓 query:所看的年份 phoneNo:号码 birthTime:出生
`

export const labels: ReadonlyMap<string, string> = new Map(
  named
    .trim()
    .split(/\s+/)
    .map((each) => each.split(':') as [name: string, label: string]),
)
