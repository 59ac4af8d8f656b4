import type { Phrases } from '#shared/text/phrase-book';

/** The heroes' stories, keyed by the texts of `hero_lore.json`. Loaded only by the view that shows them. */
export const CHRONICLE_PHRASES: Phrases = {
  人: 'Human',
  仙: 'Immortal',
  妖: 'Demon',
  傀: 'Automaton',
  早年: 'Early years',
  成名: 'Fame',
  穹沙前纪: 'Before the Rift',
  穹沙元年: 'Year One of the Rift',

  赤霄断江剑宗: 'Sword master',
  沧江上游·赤霄崖: 'Chixiao Cliff, upper Cang River',
  '抽刀断水水更流？那是你劈得不够久。': "You can't cut water, they say. They never cut it long enough.",
  寡言: 'Says little',
  执拗: 'Stubborn',
  重诺: 'Keeps his word',
  劈水二十年: 'Twenty Years of Cutting Water',
  '玄穹剑宗的入门功课是劈水。别人劈三年便下山，玄霄劈了二十年，直到那条江真的断了一瞬。宗门因此给了他宗主的剑，也给了他修堤的差事。':
    'The first lesson of the Azure Vault Sect is to cut water. Others cut for three years and leave the mountain. Xuanxiao cut for twenty, until for one moment the river really did stop. For that the sect gave him its master sword. It also gave him the dam to repair.',
  堤上的宗主: 'The Master on the Dam',
  '穹沙裂开那年，沧江倒灌进裂谷，下游三十六个村子一夜见底。玄霄把宗主印压在堤上，提剑去问那道裂缝：水是他断过的，就该由他要回来。':
    'The year the Rift opened, the Cang River poured into it, and thirty-six villages downstream woke up to a dry bed. Xuanxiao left his seal on the dam and took his sword to have a word with the crack. He had cut that water once. It was for him to ask for it back.',
  '赤霄巨剑：剑身没有开锋，是二十年江水磨出来的刃。离水越远，它越重。':
    'Chixiao, the great sword: nobody ever sharpened it. Twenty years of river did. The farther from water, the heavier it gets.',
  '拜入玄穹剑宗，领了一柄木剑': 'Joins the Azure Vault Sect and is handed a wooden sword',
  '一剑断江，接掌宗门': 'Cuts the river and becomes master of the sect',
  '沧江改道，循水入穹沙': 'The Cang leaves its bed. He follows it into the Rift',
  同江之人: 'Same river',
  '一个断过江，一个渡江不用船。两人为同一条江上路，一路都在争它该算谁的。':
    'One cut the river, the other crosses it without a boat. They set out for the same water, and have argued ever since whose it is.',
  论剑: 'On swords',
  '玄霄说剑是功课，李白说剑是酒兴。比过七次，七次都因为有人睡着而作罢。':
    'To Xuanxiao the sword is homework, to Li Bai it is a kind of wine. They have fought seven times. Seven times somebody fell asleep.',

  符火重铸师: 'Reforger of runes',
  玄墨城·第四工坊: 'Xuanmo, the fourth workshop',
  '别追我，站到我刚才的位置就好。': "Don't chase me. Just stand where I was.",
  狂热: 'Obsessed',
  健忘: 'Forgetful',
  不认输: 'Never beaten',
  第四座工坊: 'The Fourth Workshop',
  '玄墨铁盟的熔炉只炼铁，瓦格纳偏要炼火。他把失控的奥术一寸寸锤进符环里，炸塌了三座工坊，第四座没有塌，只是换了个位置。':
    'The furnaces of the Iron Guild melt iron. Vagner wanted to melt fire. Inch by inch he hammered wild magic into a ring, and blew up three workshops over it. The fourth one stood. It just stood somewhere else.',
  走失的火: 'A Fire Gone Missing',
  '第四座工坊最后落在穹沙正中，炉子还烧着。铁盟要他把工坊搬回来，他量了三天，回信说：把铁盟搬过来比较省事。':
    'The workshop had landed in the middle of the Rift, the stove still burning. The guild asked him to bring it back. He took measurements for three days and wrote: it would be less trouble to bring the guild.',
  '符火重铸环：符环内圈刻着三次爆炸的日期，外圈空着，他说那是留给下一次的。':
    'The reforged ring: on the inside, the dates of three explosions. The outside is blank. He says that is for the next one.',
  '入铁盟学徒，第一天烧了名册': 'Apprentice at the Iron Guild. Burns the register on his first day',
  '锤成符环，工坊不知去向': 'Finishes the ring. Loses the workshop',
  在穹沙找回自己的炉子: 'Finds his stove in the Rift',
  点灯人: 'Who lit the lamp',
  '是瓦格纳的一次爆炸震亮了 A.G.I.S. 的灵核。此后每次开炉，它都默默站到他前面。':
    'One of his explosions shook the core of A.G.I.S. awake. Whenever he lights a furnace, it quietly steps in front of him.',
  炉友: 'Furnace friends',
  '两人都懂火。奥里克借给瓦格纳三把锤子，至今只找回一个锤柄。':
    'Both know fire. Orik has lent Vagner three hammers, and got one handle back.',
  师叔侄: 'Uncle and nephew, of sorts',
  '符环上的字是瓦格纳从卡扎尔袖口偷看的，抄错了一笔。卡扎尔还没把这句话说完。':
    "Vagner copied the signs on his ring from Kazar's sleeve, and got one stroke wrong. Kazar hasn't finished telling him yet.",

  织星台司命: 'Weaver of fates',
  天阙·织星台: 'The Star Loom, Celestial Court',
  '这根线，我不许它断。': "Not this thread. I won't let it break.",
  温柔: 'Gentle',
  倔强: 'Willful',
  爱操心: 'Worries a lot',
  接住的那根线: 'The Thread She Caught',
  '天阙织星台上，每个人的命都是一根线。莱拉的差事是织，不是剪；可有一夜她看见一根线将断，伸手接住了。从此她不能再回台上，线头还缠在指间。':
    'At the Star Loom of the Celestial Court, every life is a thread. Lyra was there to weave, and never to meddle. But one night she saw a thread about to snap, and put out her hand. She can never go back to the loom. The end is still wound around her finger.',
  线的另一头: 'The Other End',
  '她顺着那根线走了三年，在赤锋盟的北巷找到一个扛着炉门的铁匠。她没有告诉他。如今千百根线都朝穹沙垂下去，她只有十根手指。':
    'She followed it for three years, to a northern alley and a smith with a furnace door on his shoulder. She never told him. Now threads by the thousand hang down toward the Rift, and she has ten fingers.',
  '织星梭：梭子原是织星台的公物，带下凡间后只认活人的脉搏。':
    'The star shuttle: property of the loom, strictly speaking. Down here it answers to a beating heart, and nothing else.',
  '登台司命，掌北天三千线': 'Takes her seat at the loom, with three thousand threads of the northern sky',
  '徒手接线，自请下凡': 'Catches a thread with her bare hand, and asks to be sent down',
  '众线垂向穹沙，她跟了过去': 'The threads lean toward the Rift. She goes along',
  一线之命: 'By a thread',
  '莱拉那夜接住的线属于奥里克。奥里克只觉得这位仙子总爱站在自己旁边。':
    "The thread that Lyra caught was Orik's. Orik only finds that this fairy likes to stand next to him.",
  天阙旧识: 'From the court',
  '李白曾醉卧织星台，把三根命线打成了结。莱拉解了一年，那三个人成了一家。':
    'Li Bai once slept off his wine on the Star Loom and knotted three lives together. It took Lyra a year to undo. By then the three were a family.',

  青莲剑客: 'Poet with a sword',
  碎叶川·青莲乡: 'Qinglian, on the Suiye River',
  '酒是起句，剑是收句。': 'Wine is the first line. The sword is the last.',
  疏狂: 'Carefree',
  好酒: 'Thirsty',
  念旧: 'Remembers old friends',
  出城十步: 'Ten Steps out of Town',
  '皇朝赐他金杯，他拿去换了一壶浊酒；皇朝赐他官印，他用来压诗稿。酒醒那天他只带走了剑，出城十步，城门上的追兵便都睡着了。':
    'The court gave him a golden cup, and he traded it for a jug of something cloudy. The court gave him a seal of office, and he kept his poems under it. The day he sobered up he took only his sword. Ten steps out of town, the guards on the gate were all asleep.',
  欠着的一句: 'The Line He Owes',
  '他有一首诗只写了三句。走遍九州都对不上第四句，听说穹沙里连风都是新的，便赊了一壶酒去了。酒钱记在锦衣玄司的账上。':
    "There is a poem of his with three lines. All the Nine Realms couldn't give him the fourth. In the Rift, he heard, even the wind is new, so he got a jug on credit and went. The bill goes to the Shadow Bureau.",
  '青莲剑：剑脊上有四瓣莲纹，饮一口酒亮一瓣。从没有人数到过第五瓣。':
    'The lotus sword: four petals along the blade, and one lights up with every sip. Nobody has ever counted to five.',
  '一诗动天阙，赐金杯': 'A poem stirs the Celestial Court. He is given a golden cup',
  挂印出城: 'Hangs up his seal and leaves town',
  为半首残诗入穹沙: 'Enters the Rift for the rest of a poem',
  悬案: 'Cold case',
  '瓦莱丽娅卷宗里唯一没有结的名字。李白每到一处都给她留一首诗，权当行踪。':
    "The one name in Valeria's files without a stamp. Wherever he goes he leaves her a poem, so that she won't lose track.",
  酒友: 'Drinking friends',
  '一个不付船钱，一个不付酒钱。沧江两岸的店家把他们的画像贴在一起。':
    "One doesn't pay for the ferry, the other doesn't pay for the wine. Along the Cang River their portraits hang side by side.",

  霜弦猎者: 'The Froststring Huntress',
  幽霜秘境·孤箭岭: 'Lone Arrow Ridge, Frostveil',
  '跑吧。霜比你有耐心。': 'Run. Frost has more patience than you.',
  冷静: 'Calm',
  耐心: 'Patient',
  记仇: 'Holds a grudge',
  一支箭: 'One Arrow',
  '幽霜秘境的猎人只带一支箭进山，射偏了就得走回去捡。艾瑞雅十二岁时射偏过一次，那支箭钉在冰崖上，二十年后她才爬上去取回来，顺便带回了整座山的寒气。':
    'Hunters of Frostveil take one arrow up the mountain. Whoever misses walks over and picks it up. Aeria missed once, when she was twelve, and the arrow stuck in a cliff of ice. Twenty years later she climbed up and got it. The cold of the whole mountain came down with her.',
  化雪的山: 'The Mountain Melts',
  '穹沙的热风吹进秘境，万年的冰崖开始滴水。族人收拾行装，她只是数了数箭：这一次，她带了不止一支。':
    'A hot wind blew in from the Rift, and the cliffs began to drip. Her people packed their things. She counted her arrows. This time she took more than one.',
  '冰崖霜弦弓：弓弦是冰崖上那支旧箭化出来的霜丝，拉满时能听见山里的风。':
    'The froststring bow: its string is all that is left of the old arrow. Draw it, and you hear the wind at home.',
  '十二岁，射偏一箭': 'Aged twelve, misses a shot',
  '登崖取箭，寒气入骨': 'Climbs the cliff for her arrow. The cold stays in her bones',
  '秘境化雪，下山寻源': 'The snow melts. She goes down to see who is to blame',
  碎湖之怨: 'The broken lake',
  '照影湖是猎人们唯一的水源。维斯佩拉打碎了它，艾瑞雅为此留着一支箭。':
    'Mirror Lake was the only water the hunters had. Vespera smashed it. Aeria keeps an arrow for that.',
  冰与沙: 'Ice and sand',
  '一个丢了城，一个快要丢了山。他们在穹沙边上分过一囊水，没有多说话。':
    'He lost his city, she is losing her mountain. They once shared a waterskin at the edge of the Rift, and left it at that.',

  玄雷神捕: 'The Thunder Marshal',
  天阙·玄司北衙: 'Shadow Bureau, northern office',
  '你有权逃跑。射程之内，请便。': 'You have the right to run. Within my range, be my guest.',
  严谨: 'By the book',
  刻薄: 'Sharp tongue',
  护短: 'Stands by her own',
  没有在逃: 'Nobody at Large',
  '锦衣玄司的卷宗里，她名下的案子没有一桩“在逃”。同僚问她诀窍，她把玄雷铳架在城楼上，说：抓人要跑，让人停下只要看得够远。':
    'In the files of the Shadow Bureau, not one of her cases says "at large". When colleagues asked for the trick, she put her thunder gun on the city wall. To catch a man you have to run, she said. To stop one you only have to see far enough.',
  第一桩悬案: 'Her First Cold Case',
  '有人从她的准星里走了出去，还在城墙上题了一首诗。她不肯在卷宗上写那两个字，于是告了长假，一路追进穹沙。':
    'Then somebody strolled out of her sights, and left a poem on the wall. She refused to write those two words in the file. She took a very long leave and followed him into the Rift.',
  '玄雷铳：铳管取自遭雷的旧钟，五响蓄雷，第六响才是钟声。':
    'The thunder gun: its barrel was a bell, until lightning struck. Five shots to gather thunder. The sixth one tolls.',
  '入玄司，首案一枪而结': 'Joins the bureau. Her first case takes one shot',
  '授神捕，掌玄雷铳': 'Made marshal, and given the thunder gun',
  携一卷未结之案离京: 'Leaves the capital with one open file',
  借雷: 'Borrowed thunder',
  '玄雷铳里的雷是卡扎尔写的一个字。他只写了一半，说整个字铳管受不住。':
    'The thunder in her gun is a word that Kazar wrote. Half a word, to be exact. The barrel would never hold the whole of it.',

  灵枢机关守卫: 'Mine guardian',
  灵枢矿井·第九层: 'Spirit mine, level nine',
  '请站到本机身后。': 'Please stand behind this unit.',
  忠直: 'Loyal',
  迟钝: 'Slow on the uptake',
  较真: 'Takes it literally',
  四个字母: 'Four Letters',
  '玄墨铁盟在废弃的灵枢矿井里重新点亮了它。旧日的铭牌只剩四个字母，守护的指令却一个字也没有磨损：谁站在它身后，谁就能活着走出矿道。':
    'The Iron Guild woke it in an abandoned mine. Four letters were left on its plate, but its orders had not lost a word: whoever stands behind it gets out alive.',
  未完成的点名: 'The Roll Call',
  '矿难那天它送出去四十一人，名册上却有四十二个。穹沙裂开后，第九层的矿道通到了地面，它便走出来，继续点名。':
    'On the day the mine came down it brought forty-one people out. The list had forty-two. When the Rift tore level nine open to the sky, it walked out and went on calling names.',
  '灵枢磁爪：磁爪本用来拖矿车。它至今把拖回来的每个敌人登记为“已获救”。':
    'The magnet claw: made for mine carts. Every enemy it drags in is still entered as "rescued".',
  '矿井塌陷，守到灵核熄灭': 'The mine collapses. It stands guard until its core goes out',
  被玄墨铁盟重新点亮: 'Woken by the Iron Guild',
  为第四十二人走出矿道: 'Leaves the mine for number forty-two',
  盾与盾: 'Shield and shield',
  '两个都要站在最前面。商量的结果是并排站，路因此常常不够宽。':
    'Both insist on going first. They agreed to walk side by side. Few roads are wide enough.',

  熔炉铁匠长: 'Master smith',
  赤锋城·北巷: 'North Alley, Chifeng',
  '趁热打铁，趁我在，打他们。': "Strike while the iron's hot. And while I'm here, strike them.",
  憨厚: 'Good-natured',
  固执: 'Pig-headed',
  热心: 'Always helps',
  北巷的炉门: 'The Door in North Alley',
  '赤锋盟的每一面盾都出自他的炉子。城破那夜他没有逃，只把尚未淬火的炉门卸下来扛在肩上，堵住了北巷。炉火烧穿了铁，却没烧穿他身后的街坊。':
    "Every shield of the Crimson Brotherhood came out of his furnace. The night the city fell he didn't run. He took the door off its hinges, still glowing, put it on his shoulder and stood in North Alley. The fire burned through the iron. It never got to the neighbors.",
  没淬的火: 'Still Glowing',
  '那夜他本该死的，他自己也知道，只是想不通为什么没死。想不通就不想了：街坊的孩子都去了穹沙，总得有人站在他们前面。':
    "He should have died that night. He knows it, and can't work out why he didn't. So he stopped thinking about it. The neighbors' children had all gone to the Rift, and somebody had to stand in front of them.",
  '炉门巨盾：炉门始终没有淬火，里面那炉火也始终没有灭，冬天可以烤饼。':
    'The furnace door: never quenched, and the fire in it never went out. In winter it does flatbread.',
  接过父亲的铁锤: "Takes over his father's hammer",
  '城破，独守北巷一夜': 'The city falls. He holds North Alley for a night, alone',
  扛起炉门随军出征: 'Shoulders the door and marches with the army',
  攻守旧敌: 'Old enemies',
  '破城那夜撞在炉门上的正是卡齐姆的盾。天亮时他下令收兵，后来还送来一车好铁。':
    "It was Kazim's shield that ran into the door that night. At dawn he called his men back. Later he sent a cartload of good iron.",
  老街坊: 'Old neighbors',
  '孙悟空还是石头时，奥里克天天在他身上磨刀。如今他管这叫挠痒之恩。':
    'When Wukong was still a stone, Orik sharpened his knives on him every day. Wukong calls it the best back scratch of his life.',

  古碑符尊: 'Scholar of the stele',
  玄墨山·无字碑林: 'The Blank Steles, Mount Xuanmo',
  '慎言。字字有雷。': 'Mind your words. There is thunder in each.',
  沉静: 'Quiet',
  博学: 'Well read',
  惜字: 'Sparing with words',
  袖中碑: 'A Stele up His Sleeve',
  '他在古碑前坐了三十年，抄到最后一行时碑石裂开，整面碑文飞进了他的袖子。自那以后他说话很慢，因为每个字都可能引来雷。':
    'For thirty years he sat in front of a stele and copied it. At the last line the stone cracked, and the whole inscription flew up his sleeve. He has spoken slowly ever since. Any word may bring down lightning.',
  最后一行: 'The Last Line',
  '碑文的最后一行他没来得及抄，只看清了“穹沙”二字。三十年的功课不能差一行，他站起身，腿麻了整整一个月。':
    'He never got to copy that last line. All he made out was "the Rift". You don\'t leave thirty years of work one line short. He stood up. His legs were numb for a month.',
  '古碑符杖：袖中三千六百字，字字有雷。他睡觉时要把袖口扎紧。':
    'The rune staff: and three thousand six hundred words in his sleeve, each with its thunder. He ties the cuff at night.',
  '入碑林，始抄古碑': 'Comes to the steles and begins to copy',
  '碑裂，碑文入袖': 'The stele cracks. The text moves into his sleeve',
  为最后一行出山: 'Leaves the mountain for the last line',

  幻镜魅后: 'Queen of mirrors',
  幽霜秘境·照影湖: 'Mirror Lake, Frostveil',
  '你看清了？那就不是我。': "You saw me clearly? Then it wasn't me.",
  骄矜: 'Proud',
  善变: 'Never the same',
  孤独: 'Lonely',
  照不出的人: 'The One without a Reflection',
  '幽霜秘境的冰湖照得见每个人，唯独照不出她。她便把湖面打碎，挑了最亮的一片戴在额前，从此每面镜子都要先替她说一句谎话。':
    'The frozen lake of Frostveil shows everybody but her. So she smashed it, picked the brightest piece and put it on her brow. Since then every mirror owes her a lie.',
  一句真话: 'One True Word',
  '她听过世上所有镜子的谎话，渐渐腻了。传说穹沙深处有一片沙烧成的琉璃，什么都照得出。她说自己只是去把它打碎。':
    'She has heard every lie that mirrors tell, and they bore her. Deep in the Rift, it is said, lies sand burned to glass that shows all there is. She is only going there to break it, she says.',
  '碎镜权杖：额前那片冰永不融化，里面映着的总是别人。':
    'The mirror scepter: and the ice on her brow, which never melts. The face in it is always somebody else.',
  '生于湖心，水中无影': 'Born in the middle of the lake, without a reflection',
  '碎湖为镜，自立为后': 'Breaks the lake into mirrors and crowns herself',
  '闻琉璃之说，移驾穹沙': 'Hears of the glass, and graces the Rift with her presence',
  真假: 'Real or fake',
  '维斯佩拉变出一百个孙悟空，想看他慌张。他高兴坏了，挨个打了一遍。':
    'Vespera conjured up a hundred Wukongs to see him panic. He was delighted, and fought every one.',

  金砂重盾将: 'General of the golden shield',
  朔漠·金砂堡: 'Fort Goldsand, the northern steppe',
  '路不用找，撞出来就是。': "You don't find a road. You run one through.",
  豪迈: 'Big-hearted',
  守信: 'Good as his word',
  认死理: 'One track mind',
  步行的先锋: 'The Vanguard Walks',
  '朔漠铁骑冲锋时他总是步行，因为没有一匹马驮得动那面金砂重盾。后来骑兵们发现，跟在他后面反而更快：前面已经没有人站着了。':
    'When the Iron Horde charges, he goes on foot. No horse can carry that shield. In time the riders noticed that it is faster to follow him: nobody is left standing in the way.',
  沙下的故乡: 'Home, under the Sand',
  '穹沙吞下的第一座城就是金砂堡。他把城门前最后一捧沙铸进盾里，对部下说：堡还在，我走到哪里，它就在哪里。':
    'Fort Goldsand was the first town the Rift swallowed. He cast the last handful of sand from its gate into his shield and told his men: the fort still stands. It stands where I stand.',
  '金砂重盾：盾重九百斤，摇一摇有沙声。每挡下一击，沙就细一分。':
    'The golden shield: as heavy as a horse, and it rustles when you shake it. With every blow the sand gets finer.',
  '从军，压垮三匹战马': 'Enlists. Three horses give way under him',
  '步行破阵，拜重盾将': 'Breaks a line on foot and is made general',
  '金砂堡陷，负盾入沙': 'Fort Goldsand sinks. He carries his shield into the sand',

  翠玉齐天大圣: 'The jade monkey',
  赤锋盟·点将台下: 'Below the muster stand, Chifeng',
  '天补完了，轮到俺来捅了。': 'They patched the sky? My turn to poke it.',
  顽劣: 'Rascal',
  仗义: 'Loyal friend',
  好胜: 'Must win',
  五百年战鼓: 'Five Hundred Years of Drums',
  '他本是补天剩下的一块翠玉，在赤锋盟的旗杆下听了五百年战鼓，终于忍不住跳下来自己打。旗杆没了，他就拿它当棒子。':
    "He was a lump of jade, left over when the sky was mended. For five hundred years he lay below a flagpole and listened to the war drums. In the end he couldn't stand it, jumped up and joined in. If you miss the flagpole: he hits people with it.",
  剩下的那一块: 'The Piece They Left Out',
  '当年补天没用上他，他一直不服。如今天又漏了一道口子，他扛着旗杆赶去，不为补天，只想问问那窟窿：这回尺寸合不合适？':
    'He never got over not being used. Now the sky has a hole again, and he is on his way with his pole. Not to mend it. He only wants to ask the hole whether he would fit this time.',
  '翠玉金箍棒：棒头还留着半截旗绳。赤锋盟出征至今不打旗，只跟着他走。':
    'The golden cudgel: a bit of rope still hangs from its end. The Brotherhood has marched without a flag ever since. They just follow him.',
  '补天余玉，弃于台下': 'Left over from mending the sky, and dropped below a stand',
  '闻鼓化形，拔旗为棒': 'Wakes to the drums and pulls out the flagpole',
  '见天复裂，欣然赴之': 'The sky cracks again. He is delighted',

  御风浪客: 'Drifter on the wind',
  沧江·烟波渡: 'Misty Ferry, Cang River',
  '不急，风会等我。': 'No hurry. The wind will wait.',
  洒脱: 'Easygoing',
  散漫: 'Idle',
  心软: 'Soft-hearted',
  比船先到: 'There before the Boat',
  '烟波渡的船夫说，那个浪客从不付船钱，因为他总比船先到对岸。有人问他的师承，他把剑横在江面上，等了一会儿，风就来了。':
    'The old man at the Misty Ferry says that drifter never pays, because he always gets across before the boat. When somebody asked who had taught him, he held his sword flat over the water and waited a little. Then the wind came.',
  欠下的船钱: 'The Fare He Owed',
  '沧江改道，渡口没了水，老船夫还是每天来坐着。岚头一回摸出几枚铜钱放在船头，说：先付着，我去把江给你找回来。':
    'The river left, and the ferry lay dry. The old man still came and sat there every day. For the first time Lan found a few coins and put them on the bow. "In advance," he said. "I\'ll get you your river back."',
  '烟波长剑：剑鞘上钻了七个孔，风从哪个孔响，他就往哪边走。':
    'The misty sword: seven holes in its sheath. Whichever one the wind whistles through is the way he goes.',
  被船夫从江心捞起: 'Fished out of the river by the ferryman',
  '横剑候风，自成一派': 'Waits for the wind with his sword, and calls it a school',
  '渡口水枯，御风西行': 'The ferry falls dry. He rides the wind west',
};
