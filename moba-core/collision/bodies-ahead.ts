/**
 * The bodies around a walking hero, in the hero's own frame: `ahead` is the distance along its direction of
 * travel, `aside` the distance to its left (negative to its right). A body's reach is the distance between
 * both centres at which the two touch.
 */

const MAX_BODIES = 32;
/** Extra clearance when passing a body, so that rounding errors do not report it as blocking again. */
const SPARE = 0.1;
/** Bodies farther away than this are ignored for now; the hero can go around them when it gets closer. */
const LOOKAHEAD = 60;
/**
 * Cosine of the widest turn: slightly more than a right angle, so that a hero can leave a body it touches.
 */
const WIDEST_TURN = -0.4;

// Scratch arrays shared by all heroes: only one hero is steered at a time.
const aheadOf = new Float64Array(MAX_BODIES);
const asideOf = new Float64Array(MAX_BODIES);
const reachOf = new Float64Array(MAX_BODIES);
const isInCluster = new Uint8Array(MAX_BODIES);
let count = 0;

export function forgetBodies(): void {
  count = 0;
}

/** Bodies beyond the first 32 are left out. */
export function noteBody(ahead: number, aside: number, reach: number): void {
  if (count === MAX_BODIES) return;
  aheadOf[count] = ahead;
  asideOf[count] = aside;
  reachOf[count] = reach;
  count++;
}

/** A group of bodies without gaps between them, treated as one obstacle. */
export interface BodyCluster {
  /** How far to the left or right the hero must move to pass the group on that side. */
  leftGap: number;
  rightGap: number;
  /** Distance ahead of the nearest body. */
  nearest: number;
}

const cluster: BodyCluster = { leftGap: 0, rightGap: 0, nearest: 0 };

/** The cluster that a straight walk would touch first, or null. The next call overwrites the result. */
export function findClusterAhead(): Readonly<BodyCluster> | null {
  const blocker = findBlocker();
  if (blocker < 0) return null;
  growCluster(blocker);
  cluster.leftGap = Number.NEGATIVE_INFINITY;
  cluster.rightGap = Number.NEGATIVE_INFINITY;
  cluster.nearest = Number.POSITIVE_INFINITY;
  for (let i = 0; i < count; i++) {
    if (isInCluster[i] === 0) continue;
    cluster.leftGap = Math.max(cluster.leftGap, asideOf[i]! + reachOf[i]!);
    cluster.rightGap = Math.max(cluster.rightGap, reachOf[i]! - asideOf[i]!);
    cluster.nearest = Math.min(cluster.nearest, aheadOf[i]!);
  }
  return cluster;
}

/** Whether a body of the cluster found last covers the point straight ahead. */
export function isPointInCluster(ahead: number): boolean {
  for (let i = 0; i < count; i++) {
    const dx = aheadOf[i]! - ahead;
    const dy = asideOf[i]!;
    if (isInCluster[i] === 1 && dx * dx + dy * dy < reachOf[i]! * reachOf[i]!) return true;
  }
  return false;
}

/** Index of the nearest body that a straight walk would touch, or -1. */
function findBlocker(): number {
  let blocker = -1;
  for (let i = 0; i < count; i++) {
    if (Math.abs(asideOf[i]!) >= reachOf[i]!) continue;
    if (blocker < 0 || aheadOf[i]! < aheadOf[blocker]!) blocker = i;
  }
  return blocker;
}

function growCluster(blocker: number): void {
  isInCluster.fill(0);
  isInCluster[blocker] = 1;
  for (let grew = true; grew; ) {
    grew = false;
    for (let i = 0; i < count; i++) {
      if (isInCluster[i] === 1 || !touchesCluster(i)) continue;
      isInCluster[i] = 1;
      grew = true;
    }
  }
}

function touchesCluster(index: number): boolean {
  for (let i = 0; i < count; i++) {
    if (isInCluster[i] === 0) continue;
    const aside = asideOf[i]! - asideOf[index]!;
    const ahead = aheadOf[i]! - aheadOf[index]!;
    const reach = reachOf[i]! + reachOf[index]!;
    if (aside * aside + ahead * ahead < reach * reach) return true;
  }
  return false;
}

/** A unit vector in the hero's frame. */
export interface Heading {
  ahead: number;
  aside: number;
}

/**
 * Turns the heading towards one side (1 for left, -1 for right) until it clears all nearby bodies. Returns
 * false when only walking back would clear them.
 */
export function turnPastBodies(heading: Heading, side: 1 | -1): boolean {
  // Every turn clears at least one body, so `count` turns are enough.
  for (let turns = 0; turns <= count; turns++) {
    const body = firstBodyOn(heading.ahead, heading.aside, LOOKAHEAD);
    if (body < 0) return true;
    const ahead = aheadOf[body]!;
    const aside = asideOf[body]!;
    const distanceSq = ahead * ahead + aside * aside;
    const reachSq = Math.min(distanceSq, reachOf[body]! * reachOf[body]!);
    const along = Math.sqrt(distanceSq - reachSq) / distanceSq;
    const across = (side * Math.sqrt(reachSq)) / distanceSq;
    heading.ahead = ahead * along - aside * across;
    heading.aside = aside * along + ahead * across;
    if (heading.ahead < WIDEST_TURN) return false;
  }
  return false;
}

/** Whether a straight step ahead would run into a body. */
export function isStepBlocked(length: number): boolean {
  return firstBodyOn(1, 0, length) >= 0;
}

/** A body that the hero would touch within the distance along the heading, or -1. */
function firstBodyOn(headingAhead: number, headingAside: number, distance: number): number {
  for (let i = 0; i < count; i++) {
    const ahead = aheadOf[i]!;
    const aside = asideOf[i]!;
    const along = ahead * headingAhead + aside * headingAside;
    const off = aside * headingAhead - ahead * headingAside;
    const reach = reachOf[i]! - SPARE;
    // A body that already touches the hero blocks only if the hero would move closer to it.
    if (along <= SPARE || off * off >= reach * reach) continue;
    if (along - Math.sqrt(reach * reach - off * off) <= distance) return i;
  }
  return -1;
}
