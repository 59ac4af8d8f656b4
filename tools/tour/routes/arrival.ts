/*
 * Opens the start page and stops once its first button is visible.
 */
import type { Route } from '../route.ts';

export const route: Route = {
  async walk(visitor) {
    await visitor.open();
    await visitor.page.getByRole('button').first().waitFor();
    await visitor.stop('first-sight');
  },
};
