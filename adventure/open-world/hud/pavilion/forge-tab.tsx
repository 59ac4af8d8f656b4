/*
 * Shows what the player holds and what can be made from it. Each recipe card compares its costs
 * with the player in the snapshot and marks what is lacking; crafting, taking and equipping go out
 * through the pavilion actions. A recipe is either alchemy or treated as an artifact, and this
 * decides the card's colours, its labels and which buttons it offers.
 */
import { craft, equipArtifact, takeElixir } from '#adventure/open-world/actions/pavilion';
import type { WorldPanelProps } from '#adventure/open-world/hud/panel-props';
import {
  MATERIAL_IDS,
  type WorldRecipe,
  worldMaterials,
  worldRecipes,
} from '#adventure/world/catalog/economy';
import { canCraft } from '#adventure/world/state/progress/crafting';
import { Button } from '#ui/controls/button.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import styles from './pavilion.module.css';

type TabProps = Pick<WorldPanelProps, 'open' | 'snapshot'>;

/** The player's materials and the recipes that use them. */
export function ForgeTab(props: TabProps) {
  const { say } = useI18n();
  // Materials the player has never had may be missing from the record, so they are shown as ×0 and
  // keep their place in the list.
  const { materials } = props.snapshot.player;
  return (
    <>
      <div className={styles.materials}>
        {MATERIAL_IDS.map((id) => (
          <p key={id}>
            <Icon folder="bag" name={id} size={28} />
            {say(worldMaterials[id].nameZh, worldMaterials[id].nameEn)} <b>×{materials[id] ?? 0}</b>
          </p>
        ))}
      </div>
      <div className={styles.recipes}>
        {worldRecipes.map((recipe) => (
          <RecipeCard key={recipe.id} {...props} recipe={recipe} />
        ))}
      </div>
    </>
  );
}

function RecipeCard({ open, snapshot: { player }, recipe }: TabProps & { recipe: WorldRecipe }) {
  const { say } = useI18n();
  // `materials` here is what the recipe costs; what the player holds is always read as
  // `player.materials`.
  const { id, category, nameZh, nameEn, descZh, descEn, costStones, materials } = recipe;
  // No entry means none owned. The count decides whether the second button appears.
  const owned = player.craftedItems[id] ?? 0;
  // Elixirs can be brewed again and again and are used up through their own button. An artifact
  // can be forged only while none is owned, even if the player could pay for a second.
  const isElixir = category === 'alchemy';
  // One artifact id is stored for the player, so at most one card shows its artifact as worn, with
  // its button disabled.
  const isWorn = player.equippedArtifactId === id;
  return (
    <article className={styles.recipe} data-tone={isElixir ? 'jade' : 'gold'}>
      <Icon folder="bag" name={id} size={48} />
      <h4>
        <em>{isElixir ? say('【炼丹】', '[Alchemy] ') : say('【炼器】', '[Artifact] ')}</em>
        {say(nameZh, nameEn)}
      </h4>
      <small>{say(`持有 ${owned}`, `Owned ${owned}`)}</small>
      <p>{say(descZh, descEn)}</p>
      <p className={styles.cost}>
        <span data-short={player.spiritStones < costStones}>
          {say(`灵石 ${costStones}`, `${costStones} Stones`)}
        </span>
        {MATERIAL_IDS.map((materialId) => {
          // Going through `MATERIAL_IDS` and not through the recipe's own keys lists the costs in
          // the same order as the materials above.
          const count = materials[materialId];
          // Leaves out materials that the recipe doesn't use, whether they are absent or given as
          // 0.
          if (!count) return null;
          const material = worldMaterials[materialId];
          // `data-short` marks each cost on its own: with 2 held of 3 needed it is true, with
          // exactly 3 it is false. The player thus sees which material is lacking, while
          // `canCraft` decides about the recipe as a whole.
          return (
            <span key={materialId} data-short={(player.materials[materialId] ?? 0) < count}>
              {say(material.nameZh, material.nameEn)} ×{count}
            </span>
          );
        })}
      </p>
      <footer className={styles.buttons}>
        <Button
          size="small"
          variant="jade"
          disabled={!canCraft(player, recipe) || (!isElixir && owned > 0)}
          onClick={() => craft(open, id)}
        >
          {isElixir ? say('开炉炼丹', 'Brew Elixir') : say('淬火铸器', 'Forge')}
        </Button>
        {owned > 0 && isElixir && (
          <Button size="small" onClick={() => takeElixir(open, id)}>
            {say('立即服用', 'Consume')}
          </Button>
        )}
        {owned > 0 && !isElixir && (
          <Button size="small" disabled={isWorn} onClick={() => equipArtifact(open, id)}>
            {isWorn ? say('已佩带', 'Equipped') : say('佩带法宝', 'Equip')}
          </Button>
        )}
      </footer>
    </article>
  );
}
