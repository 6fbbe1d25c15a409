/** Each syllable and the first sign that has it, in the order in which Chinese is sorted by sound. */
const syllables = `
  a吖 ai哎 an安 ang肮 ao凹 ba丷 bai挀 ban扳 bang邦 bao勹 bei卑 ben奔 beng伻 bi屄 bian边 biao灬 bie憋 bin汃 bing冫
  bo癶 bu峬 ca嚓 cai偲 can参 cang仓 cao撡 ce冊 cen嵾 ceng曽 cha叉 chai芆 chan辿 chang伥 chao抄 che车 chen抻 cheng阷
  chi吃 chong充 chou抽 chu出 chuai揣 chuan巛 chuang刅 chui吹 chun旾 chuo逴 ci呲 cong匆 cou凑 cu粗 cuan汆 cui崔
  cun邨 cuo搓 da咑 dai呆 dan丹 dang当 dao刀 de嘚 den扥 deng灯 di氐 dian嗲 diao刁 die爹 ding丁 diu丟 dong东 dou吺
  du厾 duan耑 dui垖 dun吨 duo多 e妸 ei诶 en奀 eng鞥 er儿 fa发 fan帆 fang匚 fei飞 fen分 feng丰 fiao覅 fo仏 fou紑
  fu夫 ga旮 gai侅 gan甘 gang冈 gao皋 ge戈 gei给 gen根 geng刯 gong工 gou勾 gu估 gua瓜 guai乖 guan关 guang光 gui归
  gun丨 guo呙 ha哈 hai咍 han佄 hang夯 hao茠 he诃 hei黒 hen拫 heng亨 hm噷 hong叿 hou齁 hu乎 hua花 huai怀 huan欢
  huang巟 hui灰 hun昏 huo吙 ji丌 jia加 jian戋 jiang江 jiao艽 jie阶 jin巾 jing坕 jiong冂 jiu丩 ju凥 juan姢 jue噘
  jun军 ka咔 kai开 kan刊 kang忼 kao尻 ke匼 kei剋 ken肎 keng劥 kong空 kou抠 ku扝 kua夸 kuai蒯 kuan宽 kuang匡 kui亏
  kun坤 kuo扩 la垃 lai来 lan兰 lang啷 lao捞 le仂 lei勒 leng崚 li哩 lia俩 lian奁 liang良 liao撩 lie毟 lin拎 ling伶
  liu溜 lo囖 long龙 lou瞜 lu噜 lv驴 luan娈 lve掠 lun抡 luo啰 m呣 ma妈 mai埋 man嫚 mang牤 mao猫 me嚒 mei呅 men椚
  meng擝 mi咪 mian宀 miao喵 mie乜 min民 ming名 miu谬 mo摸 mou哞 mu毪 na拏 nai腉 nan囡 nang囔 nao孬 ne疒 nei娞 nen恁
  neng能 n嗯 ni妮 nian拈 niang娘 niao鸟 nie捏 nin囜 ning宁 niu妞 nong农 nou羺 nu奴 nv女 nuan奻 nve疟 nun黁 nuo郍
  o喔 ou讴 pa妑 pai拍 pan眅 pang乓 pao抛 pei呸 pen喷 peng匉 pi丕 pian囨 piao剽 pie蔈 pin姘 ping乒 po钋 pou剖 pu仆
  qi七 qia掐 qian千 qiang呛 qiao悄 qie苆 qin亲 qing靑 qiong卭 qiu丘 qu区 quan奍 que炔 qun夋 ran呥 rang穣 rao娆 re惹
  ren人 reng扔 ri日 rong戎 rou厹 ru邚 rua挼 ruan堧 rui婑 run瞤 ruo捼 sa仨 sai毢 san三 sang桒 sao掻 se閪 sen森
  seng僧 sha杀 shai筛 shan山 shang伤 shao弰 she奢 shei谁 shen申 sheng升 shi尸 shou収 shu书 shua刷 shuai衰 shuan闩
  shuang双 shui脽 shun吮 shuo说 si厶 song忪 sou凁 su苏 suan狻 sui夊 sun孙 suo唆 ta他 tai囼 tan坍 tang汤 tao夲 te忑
  teng熥 ti剔 tian天 tiao旫 tie帖 ting厅 tong囲 tou偷 tu凸 tuan湍 tui推 tun吞 tuo乇 wa屲 wai歪 wan弯 wang尣 wei危
  wen昷 weng翁 wo挝 wu乌 xi夕 xia呷 xian仙 xiang乡 xiao灱 xie些 xin心 xing星 xiong凶 xiu休 xu吁 xuan吅 xue削 xun坃
  ya丫 yan恹 yang央 yao幺 ye倻 yi一 yin囙 ying应 yo哟 yong佣 you优 yu込 yuan囦 yue曰 yun晕 za帀 zai災 zan兂 zang匨
  zao傮 ze则 zei贼 zen怎 zeng増 zha扎 zhai夈 zhan枬 zhang张 zhao佋 zhe蜇 zhen贞 zheng凧 zhi之 zhong中 zhou州 zhu朱
  zhua抓 zhuai跩 zhuan专 zhuang妆 zhui隹 zhun宒 zhuo拙 zi乲 zong宗 zou邹 zu租 zuan钻 zui厜 zun尊 zuo嘬`
  .trim()
  .split(/\s+/)
  .map(entry => ({syllable: entry.slice(0, -1), first: entry.slice(-1)}))

/**
 * The `co-pinyin` in the locale asks for the order by sound, and the binary search in `soundOf`
 * holds only while the first signs in `syllables` ascend in this very order. Made once, since
 * building a collator costs far more than a comparison.
 */
const bySound = new Intl.Collator('zh-u-co-pinyin')

/** Another reading of signs that have two in names of colours, sizes and goods. */
const others = new Map(
  `
  扒pa 耙ba 柏bo 膀pang 磅pang 蚌beng 剥bo 薄bo 堡pu 便pian 泊po 参shen 藏zang 侧zhai 查zha 差chai 颤zhan 长zhang 厂an
  朝zhao 车ju 称chen 乘sheng 匙shi 臭xiu 传zhuan 幢zhuang 绰chao 大dai 单shan 弹tan 得dei 调diao 都du 度duo 恶wu 佛fu 盖ge
  革ji 给ji 核hu 和huo 虹jiang 还huan 会kuai 夹jia 贾gu 降xiang 嚼jue 脚jue 角jue 解xie 芥gai 劲jing 颈geng 觉jiao
  卡qia 壳qiao 勒lei 乐yue 肋le 棱ling 了liao 六lu 露lou 率shuai 落la 络lao 埋man 脉mo 蔓wan 没mo 秘bi 泌bi 模mu 抹ma
  哪nei 娜nuo 难nuo 捻nie 弄long 胖pan 炮bao 屏bing 迫pai 朴piao 曝bao 栖xi 奇ji 铅yan 强jiang 鞘shao 茄jia 区ou 圈juan
  雀qiao 塞se 莎suo 杉sha 裳shang 省xing 盛cheng 石dan 识zhi 熟shou 数shuo 宿xiu 缩su 提di 褪tun 拓ta 尾yi 系ji
  吓he 纤qian 巷hang 削xue 校jiao 行hang 畜xu 血xie 咽ye 叶xie 钥yue 攒cuan 择zhai 曾zeng 扎za 轧ga 栅shan 粘nian 折she
  种chong 重chong 爪zhua 转zhuai 赚zuan 仔zai 柞zuo`
    .trim()
    .split(/\s+/)
    .map(entry => [entry.slice(0, 1), entry.slice(1)]),
)

/** "藏青2号" → "cangqing2hao zangqing2hao": each way in which it may be read. */
export function pinyin(text: string): string {
  // Spreading goes by code points, so a rare sign made of two UTF-16 units stays whole. Empty text
  // leaves the one empty way and answers ''.
  const ways = [...text.toLowerCase()].reduce(
    (before, sign) => {
      // Letters, digits and blanks stand for themselves. Most Chinese signs have no entry in
      // `others`; the undefined is dropped in the next step.
      const sounds = /\p{Script=Han}/u.test(sign) ? [soundOf(sign), others.get(sign)] : [sign]
      // Each sign with two readings doubles the ways: 藏 makes cang and zang, four such signs make
      // 16, and a fifth would make 32. Cutting at every sign keeps a long name from growing
      // without end.
      const all = before.flatMap(way => sounds.flatMap(sound => (sound ? way + sound : [])))
      // Long names are found by their beginning.
      return all.length > 16 ? all.slice(0, 16) : all
    },
    [''],
  )
  // If both readings of a sign are the same, its ways would stand here twice.
  return [...new Set(ways)].join(' ')
}

/**
 * Finds the last syllable whose first sign doesn't sort after this one, by halving the list: 青
 * isn't listed, but sorts between 靑 and 卭, so it is read "qing".
 */
function soundOf(sign: string): string {
  let from = 0
  // One past the end and never read itself: a sign that sorts after 嘬 ends at "zuo".
  let to = syllables.length
  while (to - from > 1) {
    const middle = (from + to) >> 1
    // Equal has to count as reached: 安 is itself the first sign of "an", and with a bare < it
    // would be read "ai".
    if (bySound.compare(syllables[middle]?.first ?? '', sign) <= 0) from = middle
    else to = middle
  }
  // Place 0 is never compared, so what sorts before 吖 gets "a" too.
  return syllables[from]?.syllable ?? ''
}
