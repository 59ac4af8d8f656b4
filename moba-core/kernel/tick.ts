/** World ticks in one second of simulation time; the time of a tick is `tick / TICKS_PER_SECOND`. */
export const TICKS_PER_SECOND = 30;

/** Seconds of simulation time that one step advances every system. */
export const TICK_DT = 1 / TICKS_PER_SECOND;
