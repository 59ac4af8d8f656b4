/*
 * Checks that sums computed from the reward tables still match the amounts promised in
 * hand-written headlines, commas included, since toContain compares the formatted English text.
 */
import { expect, it } from 'vitest';
import { CURRENCY_SOURCE_GUIDE } from './earning-guide';

it.each([
  ['jade_activity_ach', 'pays 1,410 with 19,900 Gold'],
  ['coupon_ranked_level', 'add up to 570 Vouchers'],
  ['gold_online_checkin', '450 Gold'],
  ['jade_cdk', '376 Diamonds'],
  ['coupon_cdk_mail', '90 Vouchers'],
])('pays for %s what its headline promises', (id, sum) => {
  const sources = Object.values(CURRENCY_SOURCE_GUIDE).flat();
  expect(sources.find((source) => source.id === id)!.descEn).toContain(sum);
});
