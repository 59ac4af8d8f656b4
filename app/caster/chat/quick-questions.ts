/** Ready-made messages for viewers. The English questions contain the words that the casters react to. */
export const VIEWER_QUICK_QUESTIONS = [
  {
    id: 'ask_win',
    labelZh: '谁能赢？',
    labelEn: 'Who wins?',
    asksCaster: true,
    textZh: '解说觉得现在哪边更有机会赢？',
    textEn: 'Who has the edge right now?',
  },
  {
    id: 'ask_mvp',
    labelZh: '看MVP',
    labelEn: 'MVP?',
    asksCaster: true,
    textZh: '目前的MVP是谁？',
    textEn: 'Who is the MVP so far?',
  },
  {
    id: 'ask_next',
    labelZh: '下波节奏',
    labelEn: 'Next play?',
    asksCaster: true,
    textZh: '下波节奏两边该怎么打？',
    textEn: 'What is the next play for both sides?',
  },
  {
    id: 'cheer_666',
    labelZh: '666操作',
    labelEn: '666!',
    textZh: '这操作666[点赞]',
    textEn: '666, what a play! [点赞]',
  },
  {
    id: 'jinx_warn',
    labelZh: '毒奶警告',
    labelEn: 'Jinx!',
    asksCaster: true,
    textZh: '玄霄别再毒奶了[流汗]',
    textEn: 'Stop jinxing them, Xuanxiao! [流汗]',
  },
  {
    id: 'comeback_go',
    labelZh: '绝境翻盘',
    labelEn: 'Comeback!',
    textZh: '别放弃，绝境也能打回来[必胜]',
    textEn: 'Never give up, turn it round! [必胜]',
  },
];
