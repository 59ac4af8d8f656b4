/*
 * Edits the rune half of a page: primary path with keystone and minors, secondary path with
 * minors, and stat shards. The panel holds no state of its own. Each choice builds a whole new
 * page from the `runePage` prop, mostly through the functions in `dao-choices`, and hands it to
 * `onChangeRunePage`; the result shows once the parent passes the new page back in. Ownership
 * affects only the shards, which are marked as locked and lead to the store.
 */
import type { CSSProperties, ReactNode } from 'react';
import { KEYSTONE_DESCRIPTIONS, RUNE_TREE_INFO } from '#catalog/rune-texts';
import { RUNE_KEYSTONES, RUNE_MINORS, RUNE_SHARD_OPTIONS } from '#core/catalogs/rune-catalog';
import type { RuneDefinition, RunePage } from '#core/model/runes';
import { isShardUnlocked } from '#shared/inscriptions/paid-shards';
import { RUNE_TREE_ORDER } from '#shared/inscriptions/rune-page-repair';
import type { TextPair } from '#shared/text/text-pair';
import { translate } from '#shared/text/translate';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { KeystoneIcon, RuneMinorIcon, RuneShardIcon, RuneTreeIcon } from '#ui/icons/rune-icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Heading } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import { selectMinor, selectPrimaryTree, selectSecondaryTree, selectShard } from './dao-choices';
import styles from './dao-rune-panel.module.css';
import { PageBar } from './page-bar.tsx';
import { TintedChip } from './tinted-chip.tsx';

/**
 * Needs an entry for each shard id in `RUNE_SHARD_OPTIONS`. `Shards` spreads the looked-up pair
 * without a check, so a missing one would throw.
 */
const SHARD_LABELS = new Map<string, TextPair>([
  ['adaptive', ['适应', 'Adapt']],
  ['as', ['攻速', 'AS']],
  ['cdr', ['冷缩', 'CDR']],
  ['hp', ['生命', 'HP']],
  ['armor', ['护甲', 'ARM']],
  ['mr', ['魔抗', 'MR']],
]);

interface DaoRunePanelProps {
  runePage: RunePage;
  /** If undefined, no shard is locked. */
  ownedRunes: readonly string[] | undefined;
  /**
   * Receives the complete page, not just the changed fields.
   */
  onChangeRunePage: (runePage: RunePage) => void;
  onOpenStore: () => void;
}

export function DaoRunePanel(props: DaoRunePanelProps) {
  const { runePage: page, onChangeRunePage } = props;
  const { say } = useI18n();
  // Compares by identity. The selectors return the page itself when a choice changes nothing, such
  // as a minor that is already chosen, and then no change is reported. A spread creates a new
  // object, so choosing the current keystone again does report one.
  const change = (next: RunePage) => next !== page && onChangeRunePage(next);
  // `path` names both the list that is highlighted and the list that a click edits, so the two
  // can't drift apart. With a, b and c chosen, clicking d drops a and leaves b, c and d.
  const minors = (tree: string, path: 'primaryMinors' | 'secondaryMinors', size: number) => (
    <Runes
      runes={RUNE_MINORS.filter((rune) => rune.tree === tree)}
      chosen={page[path]}
      icon={(id) => <RuneMinorIcon minorId={id} size={size} />}
      onChoose={(id) => change(selectMinor(page, path, id))}
    />
  );
  // The secondary path doesn't offer the primary tree, which keeps the two different. The keystone
  // is wrapped in an array because `Runes` takes a list of chosen ids, and picking one replaces it
  // directly, without the first-in, first-out rule of the minors.
  return (
    <div className={styles.dao}>
      <div className={styles.page}>
        <PageBar />
      </div>
      <p className={styles.banner}>
        {say(
          '道统基石与当前铭文页绑定生效：战斗中同时享受 30 枚铭文属性 + 核心基石特效与 3 行属性碎片。',
          'Dao Keystones & Shards apply alongside your 30-slot Inscription Matrix in combat.',
        )}
      </p>
      <section>
        <Path
          title={say('主系道统 · 1 核心基石 + 3 次级符文', 'Primary Path (1 Keystone + 3 Minors)')}
          trees={RUNE_TREE_ORDER}
          chosen={page.primaryTree}
          size={30}
          onChoose={(tree) => change(selectPrimaryTree(page, tree))}
        />
        <h4 className={text.soft}>{say('核心基石（必选 1 枚）', 'Keystone (Pick 1)')}</h4>
        <Runes
          runes={RUNE_KEYSTONES.filter(({ tree }) => tree === page.primaryTree)}
          chosen={[page.keystone]}
          icon={(id) => <KeystoneIcon keystoneId={id} size={40} />}
          onChoose={(keystone) => change({ ...page, keystone })}
        />
        <h4 className={text.soft}>{say('主系次级符文（任选 3 枚）', 'Primary Minors (Pick 3)')}</h4>
        {minors(page.primaryTree, 'primaryMinors', 28)}
      </section>
      <section>
        <Path
          title={say('副系道统 · 2 次级符文', 'Secondary Path (2 Minors)')}
          trees={RUNE_TREE_ORDER.filter((tree) => tree !== page.primaryTree)}
          chosen={page.secondaryTree}
          size={24}
          onChoose={(tree) => change(selectSecondaryTree(page, tree))}
        />
        {minors(page.secondaryTree, 'secondaryMinors', 26)}
        <Shards {...props} />
      </section>
    </div>
  );
}

interface PathProps {
  title: string;
  trees: readonly string[];
  chosen: string;
  size: number;
  onChoose: (tree: string) => void;
}

function Path({ title, trees, chosen, size, onChoose }: PathProps) {
  // When the tree is unknown, the heading goes without its chip and no button appears pressed, but
  // the known trees can still be chosen.
  const { say } = useI18n();
  // Imported pages may contain unknown trees.
  const info = RUNE_TREE_INFO.get(chosen);
  return (
    <>
      <Heading tools={info && <TintedChip color={info.color}>{say(info.nameZh, info.nameEn)}</TintedChip>}>
        {title}
      </Heading>
      <div className={styles.trees}>
        {trees.map((tree) => {
          // Unlike `chosen`, these ids come from `RUNE_TREE_ORDER` and not from the page, so each
          // is expected to have its info.
          const { nameZh, nameEn, color } = RUNE_TREE_INFO.get(tree)!;
          // The cast is needed because React's style type doesn't include custom properties such
          // as `--tint`.
          return (
            <button
              key={tree}
              type="button"
              aria-pressed={tree === chosen}
              style={{ '--tint': color } as CSSProperties}
              onClick={() => onChoose(tree)}
            >
              <RuneTreeIcon treeId={tree} size={size} />
              {say(nameZh, nameEn)}
            </button>
          );
        })}
      </div>
    </>
  );
}

interface RunesProps {
  runes: readonly RuneDefinition[];
  chosen: readonly string[];
  icon: (id: string) => ReactNode;
  onChoose: (id: string) => void;
}

function Runes({ runes, chosen, icon, onChoose }: RunesProps) {
  const { say } = useI18n();
  return runes.map(({ id, name }) => {
    // Keystones and minors share this lookup. An id without a description gets empty texts instead
    // of failing.
    const { zh = '', en = '' } = KEYSTONE_DESCRIPTIONS.get(id) ?? {};
    return (
      <Card
        key={id}
        className={styles.rune}
        selected={chosen.includes(id)}
        title={say(zh, en)}
        onClick={() => onChoose(id)}
      >
        {icon(id)}
        <span>
          {translate(name)}
          <small>{say(zh, en)}</small>
        </span>
      </Card>
    );
  });
}

function Shards({ runePage, ownedRunes, onChangeRunePage, onOpenStore }: DaoRunePanelProps) {
  const { say } = useI18n();
  // Checks for `undefined` explicitly, because an empty list means something else: no runes are
  // owned, so the unlock check still runs.
  const isLocked = (shard: string) => ownedRunes !== undefined && !isShardUnlocked(shard, ownedRunes);
  const hint = say(
    '需在仙宝商城解锁「攻速」符文碎片（450 灵石）',
    'Unlock Attack Speed shard in Store (450 Spirit Stones)',
  );
  // Flattens the rows into one list but keeps the row number with each shard. A shard id may occur
  // in more than one row, so selection compares within the row and the key joins both, as in
  // `0as`.
  const options = RUNE_SHARD_OPTIONS.flatMap((shards, row) => shards.map((shard) => ({ row, shard })));
  // A locked shard only looks different and can still be selected. The notice with the store
  // button appears as soon as the page holds a locked shard in any row, not merely because one is
  // on offer.
  return (
    <>
      <Heading>{say('属性碎片（进攻 / 灵活 / 防御）', 'Stat Shards (3 Rows)')}</Heading>
      <div className={styles.shards}>
        {options.map(({ row, shard }) => (
          <Card
            key={row + shard}
            selected={runePage.shards[row] === shard}
            tone={isLocked(shard) ? 'gold' : 'plain'}
            title={isLocked(shard) ? hint : undefined}
            onClick={() => onChangeRunePage(selectShard(runePage, row, shard))}
          >
            <RuneShardIcon shardId={shard} size={16} />
            {isLocked(shard) ? say('攻速(未解锁)', 'AS (Locked)') : say(...SHARD_LABELS.get(shard)!)}
          </Card>
        ))}
      </div>
      {runePage.shards.some(isLocked) && (
        <p className={styles.locked}>
          {hint}
          <Button size="small" onClick={onOpenStore}>
            {say('前往商城', 'Store')}
          </Button>
        </p>
      )}
    </>
  );
}
