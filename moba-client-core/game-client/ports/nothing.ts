/** What every operation of an empty part does. */
export const nothing = (): void => {};
