/*
 * Builds the English phrases about a hero by joining two sources: lines written by hand in `TOLD`
 * and names taken from the English hero catalogue. `heroTalk` looks the same id up in both and
 * returns one merged object, or undefined when either lookup finds nothing. The `satisfies` clause
 * on the table ties its keys to `HeroId`, so a hero added to that type must get an entry here
 * before the code compiles, and a misspelt id is rejected. The table is built once at module load
 * and shared by every call.
 */
import type { HeroTalk } from '#app/caster/script/zh/hero-talk';
import { ENGLISH_HEROES } from '#catalog/english/heroes';
import type { HeroId } from '#core/heroes/data/hero-data-table';

/**
 * Only the fields written by hand; the other fields of the result are filled in by `heroTalk`.
 * Picking them from `HeroTalk` keeps both in step: renaming one of these fields there makes this
 * type fail to compile, and a new required field has to be added either here or in the object
 * `heroTalk` returns.
 */
type Told = Pick<
  HeroTalk,
  | 'kitFlavor'
  | 'carryCue'
  | 'passiveNote'
  | 'skillGists'
  | 'levelSix'
  | 'comboLine'
  | 'combo'
  | 'comboCall'
  | 'counterplay'
>;

/** Keyed by hero id. Each entry of `skillGists` must fit after "and". */
const TOLD: Readonly<Record<string, Told>> = {
  pk_jianxian: {
    kitFlavor: 'silence and that wheel of swords',
    carryCue: 'Xuanxiao walking through everything, with the sword of heaven coming down last!',
    passiveNote: 'left alone for a moment, he heals.',
    skillGists: [
      'it silences',
      'he shrugs off the damage',
      'the armor is gone',
      'the lower you are, the more it hurts',
    ],
    levelSix: 'a sword from the sky that ignores armor',
    comboLine: 'Windbreaker, Wheel of Swords, then Sword of Heaven.',
    combo: 'silent whirlwind',
    // Callers have to invoke this member, unlike `combo` and `comboLine`, which are plain strings.
    // The function declares no parameters, and TypeScript accepts that even where a caller passes
    // arguments, so the sentence is the same on every call.
    comboCall: () => 'Silenced, and the swords are spinning! You just have to stand there and take it!',
    counterplay: "Poke him so he can't rest, and back off while he's armored or spinning.",
  },
  vagner: {
    kitFlavor: 'the ring of fire and the swap',
    carryCue: 'Vagner lighting the ring first, and then dragging you through it!',
    passiveNote: 'every attack throws an extra orb.',
    skillGists: [
      'the burn keeps ticking',
      'off he runs behind a shield',
      'step on the line and you burn',
      'everybody gets dragged in',
    ],
    levelSix: 'he can pull you right through the flames',
    comboLine: 'Ring of Flame, Exchange, then Kindle.',
    combo: 'fire drag',
    // The call retells `comboLine` in its order: the ring comes first, then Exchange as the swap
    // that drags the target through it. Nothing checks that the two agree, so a change to the
    // combo has to be made in both.
    comboCall: () =>
      'Ring up, and there is the swap! Dragged through the fire, and the only way out is through it again!',
    counterplay: 'Watch the edge of the ring, and walk out the moment the ground lights up.',
  },
  lyra: {
    kitFlavor: 'the nets and the shields',
    carryCue: 'Lyra closing the net under your feet, and wings over all her friends!',
    passiveNote: 'her attacks leave a thread of starlight that stings.',
    skillGists: [
      'it leaps from one to the next',
      'there is a shield in time',
      'the net is closing',
      'there are shields for everybody',
    ],
    levelSix: 'one pair of wings can save a whole team',
    comboLine: 'Woven Snare, Fates Entwined, then Dream Shuttle.',
    combo: 'net and wings',
    comboCall: () => 'The net closes, the wings open! They are stuck, and her team is covered in shields!',
    counterplay: 'Spread out against her shuttle, and stun her before those wings open.',
  },
  libai: {
    kitFlavor: 'the dash after the ink',
    carryCue: 'Li Bai gone like moonlight, back in the middle of you a heartbeat later!',
    passiveNote: 'four petals, and the next hit makes the lotus bloom.',
    skillGists: ['he is on top of them', 'the ink stuns', 'he dances right through', "you can't touch him"],
    levelSix: "for a moment you can't even target him",
    comboLine: 'Ten Paces, Moonlit Stride, then Dance with Shadows.',
    combo: 'ten-pace moonwalk',
    // No name is passed in, so the sentence has to make clear by itself who is meant, here through
    // the ink, the moon and the poet.
    comboCall: () => 'Stunned by a line of ink, and the poet arrives with the moon! What an opening verse!',
    counterplay: 'Dodge the ink blade. Without that stun he has to think twice about coming in.',
  },
  aeria_frost_archer: {
    kitFlavor: 'the slows and that arrow from nowhere',
    carryCue: 'Aeria shooting from behind her front line, and nobody fast enough to reach her!',
    passiveNote: 'every arrow slows, and slowed targets take more.',
    skillGists: [
      'the arrows come faster',
      'nobody walks out of that quickly',
      'back you go',
      'it comes from off the screen',
    ],
    levelSix: 'an arrow that stuns from a screen away',
    comboLine: 'Winter Star, Tide of Feathers, then Frost on the String.',
    combo: 'star and feathers',
    // "Awake again, and still going nowhere" leans on two other facts in this entry: the arrow
    // stuns, and every arrow slows. If either changes, this line stops being true.
    comboCall: () => 'The arrow connects, and here come the feathers! Awake again, and still going nowhere!',
    counterplay: 'Bait out North Wind first. After that she has nothing to keep you off.',
  },
  valeria_hex_sheriff: {
    kitFlavor: 'the shackle and the long shot',
    carryCue: "Valeria taking aim from a screen away, and she doesn't miss what stands still!",
    passiveNote: 'every few shots one hits far harder, and on rooted targets they all do.',
    skillGists: [
      'it goes through everybody',
      'step on it and you are going nowhere',
      'she hops away',
      'you can hear it coming',
    ],
    levelSix: 'a bullet with your name on it, from a long way off',
    comboLine: 'Thunder Shackle, Piercing Thunder, then Recoil Net.',
    combo: 'shackle shot',
    comboCall: () => "Shackled, and shot! The marshal never misses a target that can't move!",
    counterplay: "Keep moving sideways. Her shots go through minions, so don't hide behind them.",
  },
  agis: {
    kitFlavor: 'the claw',
    carryCue: 'A.G.I.S. pulling one out of the crowd, and that is one fewer in the fight!',
    passiveNote: 'when its health runs low, a spare cell gives it a shield.',
    skillGists: [
      'somebody is coming closer',
      'there is a shield for a friend too',
      'up and away',
      'nobody dies today',
    ],
    levelSix: 'a dome that keeps a friend alive',
    comboLine: 'Magnetic Claw, Repulsion, then Kinetic Bulwark.',
    combo: 'claw and punch',
    comboCall: () => 'The claw has one! Reeled in, then punched into next week!',
    counterplay: 'Stand behind a minion. The claw takes the first thing it meets.',
  },
  orik: {
    kitFlavor: 'the lava and the leap',
    carryCue: 'Orik leaping in shield first, and the ground splitting behind him!',
    passiveNote: 'hit by hit he brands you, and then the brand bursts.',
    skillGists: [
      'it sticks to your boots',
      'he lands on top of them',
      'the furnace is lit',
      'the ground opens',
    ],
    levelSix: 'he splits the ground, and up you go',
    comboLine: "Molten Surge, Riven Earth, then Guardian's Leap.",
    combo: 'lava split',
    comboCall: () => 'Feet stuck in the lava, and he splits the earth! There was no dodging that!',
    counterplay: 'Leave before the third hit lands, and fight him when the leap is down.',
  },
  kazar: {
    kitFlavor: 'the prison and the falling stone',
    carryCue: 'Kazar drawing his circle, and a whole monument landing in it!',
    passiveNote: 'two spells charge his runes, and the next talisman resonates.',
    skillGists: ['the runes answer', 'the prison closes', 'he drinks it in', 'mind your head'],
    levelSix: 'a monument, dropped on your head',
    comboLine: 'Prison of Signs, Falling Stele, then Thunder Talisman.',
    combo: 'prison and stone',
    comboCall: () =>
      "Locked in the circle, and there is a monument overhead! You can see it, you just can't leave!",
    counterplay: 'Step out of the signs at once. Everything he does starts with that prison.',
  },
  vespera: {
    kitFlavor: 'the shard and the step',
    carryCue: 'Vespera out of the mirror, one hit, and back into it!',
    passiveNote: 'hurt her badly, and she vanishes for a moment.',
    skillGists: [
      'that is a marked target',
      'she is suddenly there',
      'the chain holds',
      "they can't see a thing",
    ],
    levelSix: 'a mirror that blinds everybody near it',
    comboLine: 'Mirror Shard, Phantom Step, then Shattered Echo.',
    combo: 'shattered mirror',
    comboCall: () => 'Marked, and she is in your face! The mirror breaks, and so does the health bar!',
    counterplay: 'When the mark is on you, stay away from her until it fades.',
  },
  kazim: {
    kitFlavor: 'the leap and the taunt',
    carryCue: 'Kazim in the middle of all five, and not one of them can move him!',
    passiveNote: 'hit him often enough, and he shields himself.',
    skillGists: [
      'the ground cracks three ways',
      'shield first',
      'everybody has to hit him',
      'nothing stops him now',
    ],
    levelSix: 'for a few seconds nothing can stop him',
    comboLine: "Warden's Leap, Break the Line, then Rockbreaker.",
    combo: 'line breaker',
    comboCall: () => 'In he jumps! Taunt, and the whole front line goes flying!',
    counterplay: 'Save your stuns until his rampage is over, they do nothing during it.',
  },
  wukong_jade: {
    kitFlavor: 'the cloud and the spinning staff',
    carryCue: 'Wukong off his cloud, staff spinning, and heaven in uproar once again!',
    passiveNote: 'the more he hits, the tougher he gets.',
    skillGists: ['the armor cracks', 'now you see him', 'he rides in on a cloud', 'everybody is airborne'],
    levelSix: 'that staff sends a whole team into the air',
    comboLine: 'Somersault Cloud, Storm of Heaven and Earth, then Sky-Splitting Blow.',
    combo: 'cloud and uproar',
    comboCall: () =>
      'One somersault into the crowd, and the staff is spinning! The Monkey King is wrecking heaven!',
    counterplay: "Don't give him a long fight. He only gets harder to kill.",
  },
  lan_zephyr: {
    kitFlavor: 'the whirlwinds',
    carryCue: "Lan on the wind, and they won't touch the ground until it is over!",
    passiveNote: 'hurt him, and the wind puts up a shield.',
    skillGists: [
      'up they go',
      'the wind takes the hit',
      'he is already gone',
      'he stands in the eye of the storm',
    ],
    levelSix: 'one gust up there, and he is with you in the air',
    comboLine: 'Gale Thrust, Eye of the Storm, then Chasing the Wind.',
    combo: 'eye of the gale',
    comboCall: () => 'Up in the air, and he is already there! Decided before they hit the ground!',
    counterplay: 'Count his thrusts. It is the third one that brings the whirlwind.',
  },
} satisfies Record<HeroId, Told>;

/**
 * The default lets a caller hand over an id that may be undefined without testing it first; it
 * then goes through the same lookups as any other. A default does not replace null.
 */
export function heroTalk(heroId = ''): HeroTalk | undefined {
  // The own-property test keeps inherited names out: a plain index with "constructor" would return
  // a function from Object.prototype and pass for an entry. It is needed at run time because the
  // table's annotation accepts any string as a key.
  const told = Object.hasOwn(TOLD, heroId) ? TOLD[heroId] : undefined;
  // The catalogue is a separate source, so an id found in `TOLD` still has to be found here.
  const hero = ENGLISH_HEROES.get(heroId);
  // Half a result is never returned, since every field of the object below is needed to build a
  // sentence. The test also narrows both values, which lets the spread and the property reads
  // below compile. Callers must handle undefined.
  if (!told || !hero) return undefined;
  // Properties after the spread win, so the catalogue would override a field of the same name in
  // `TOLD`. The epithet drops a leading "The " and puts a lowercase one in front: both "The Monkey
  // King" and "Monkey King" become "the Monkey King". The pattern is anchored and case-sensitive,
  // so a "The" later in the title stays. The copy is shallow: `skillGists` is the same array as in
  // the table and must not be changed by callers.
  return {
    ...told,
    name: hero.name,
    epithet: `the ${hero.title.replace(/^The /, '')}`,
    passive: hero.passive[0],
    ultimate: hero.R[0],
  };
}
