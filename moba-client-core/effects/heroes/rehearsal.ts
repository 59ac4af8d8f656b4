import { Group, Mesh, type Object3D, Points, Vector3 } from 'three';
import type { HeroLookMaker, MatchView } from '#client/effects/heroes/hero-look';
import { SKILL_KEYS } from '#core/model/basics';

/**
 * Plays every attack and skill once without showing them, and keeps one mesh for each shader program used.
 * The list of shaders to prepare is therefore always complete.
 */
export function rehearse(makers: readonly HeroLookMaker[], match: MatchView): Object3D[] {
  const backstage = new Group();
  const action = {
    heroId: '',
    from: new Vector3(),
    to: new Vector3(0, 0, 3),
    yaw: 0,
    enemies: [new Vector3(1, 0, 1)],
  };
  for (const make of makers) {
    const look = make(backstage, 'low', match);
    look.attack(action);
    for (const slot of SKILL_KEYS.keys())
      look.cast({ heroId: '', team: 'blue', coreX: 0, coreY: 0, slot }, action);
    look.rehearseWarning?.(action.from);
  }
  const samples = new Map<string, Object3D>();
  backstage.traverse((part) => {
    if (!(part instanceof Mesh || part instanceof Points)) return;
    // The shader program also depends on the attributes of the geometry.
    samples.set(`${part.material.name} ${Object.keys(part.geometry.attributes).sort()}`, part);
  });
  return [...samples.values()];
}
