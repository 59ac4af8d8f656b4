/** All replies of bots to pings. Clients may translate them. */
export const PING_ANSWERS = {
  backingOff: '收到，立即后撤',
  careful: '收到，会小心',
  coming: '收到，正在赶来支援',
  buffIsYours: '收到，灵核留给你',
  tooFar: '太远了，来不及',
  takingTop: '来不及，换上塔',
  takingBot: '来不及，换下塔',
  tooStrong: '打不过，我先撤',
  outsideRing: '圈要缩了，去不了',
  baseFirst: '先守基地',
  midFirst: '先清中线',
  /** On maps with a single lane. */
  waveFirst: '先清兵线',
} as const;
