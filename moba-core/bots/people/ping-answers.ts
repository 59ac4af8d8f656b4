/** All replies of bots to pings. Clients may translate them. */
export const PING_ANSWERS = {
  backingOff: '收到，立即后撤',
  careful: '收到，会小心',
  takingTop: '来不及，换上塔',
  takingBot: '来不及，换下塔',
  midFirst: '先清中线',
  coming: '收到，正在赶来支援',
} as const;
