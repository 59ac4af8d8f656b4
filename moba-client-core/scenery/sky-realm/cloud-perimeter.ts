import type { RealmPart, SculptingRules } from '#client/scenery/sky-realm/realm-parts';

/** Terraces, railings and pavilions along the battlefield's rim. */
export function buildCloudTopPerimeter(_: SculptingRules): RealmPart {
  return { name: 'CloudTopPerimeterGroup' };
}
