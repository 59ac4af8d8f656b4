/*
 * Draws the card of a minion type, with a control below it that depends on the type: plus and
 * minus for base types, a pick button for special ones. Both controls build a complete new lane
 * scheme and pass it to `onEdit`. The cards hold no state of their own, so a change becomes
 * visible when the owner hands the new scheme back. The names made here also serve the lane tabs
 * and the upgrade section.
 */
import { doctrinePortraitUrl, UNIT_GLOWS } from '#app/battle/panels/doctrine/doctrine-tables';
import type { DoctrineView } from '#app/battle/panels/doctrine/doctrine-view';
import { mayStepCount, stepCount } from '#app/battle/panels/doctrine/lane-schemes';
import { minionTypeNameZh } from '#core/lanes/commander/commander-texts';
import {
  DOCTRINE_LIMITS,
  getDoctrineTierInfo,
  isDoctrineSpecialType,
  MINION_TYPES,
  totalStatPoints,
} from '#core/lanes/commander/doctrine-model';
import type {
  DoctrineBaseType,
  DoctrineMinionType,
  DoctrineSpecialType,
  LaneDoctrineConfig,
} from '#core/model/doctrine';
import { translate } from '#shared/text/translate';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { say } from '#ui/language/i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import text from '#ui/theme/text.module.css';
import styles from './doctrine.module.css';

/**
 * Generic over the minion type, so that `UnitCard` accepts all of them while `Count` and `Pick`
 * accept only the kind they can handle.
 */
interface CardProps<Type> {
  type: Type;
  view: DoctrineView;
  /** The minions of the selected lane. */
  scheme: LaneDoctrineConfig;
  /**
   * True while the scheme of the selected lane is on cooldown. This blocks changes to the lane,
   * but a card can still be selected for upgrades.
   */
  isCooling: boolean;
  /**
   * Expects the whole scheme, not just the changed field, because the owner stores it as the new
   * draft of the lane.
   */
  onEdit: (scheme: LaneDoctrineConfig) => void;
}

/**
 * The Chinese name depends on the side, the English name is the same for both.
 */
export function minionName(type: DoctrineMinionType, isRed: boolean): string {
  return say(minionTypeNameZh(type, isRed ? 'red' : 'blue'), MINION_TYPES[type].nameEn);
}

/**
 * Selecting and editing are separate buttons side by side, since HTML doesn't allow one button
 * inside another. A viewer without the right to command can therefore still select a type and read
 * about it.
 */
export function UnitCard({
  isSelected,
  onSelect,
  ...card
}: CardProps<DoctrineMinionType> & { isSelected: boolean; onSelect: (type: DoctrineMinionType) => void }) {
  // The remaining props stay together in `card`, because the control below the picture needs the
  // same ones.
  const { type, view } = card;
  const { row, roleTagZh, roleTagEn, turretNoteZh } = MINION_TYPES[type];
  // Tier and points belong to the minion type, not to the lane, so they stay the same when the
  // player changes to another lane.
  const { tier, stats } = view.units[type];
  // Shown only while the card isn't selected; the selected label then takes its place.
  const rowName = row === 1 ? say('第一排·基础', 'Row 1') : say('第二排·特种', 'Row 2');
  // The check with `isDoctrineSpecialType` also narrows the type for the compiler. That is why
  // `type` is passed once more after the spread: the one inside `card` is still the wide type.
  return (
    <div className={styles.card} data-selected={isSelected}>
      <button type="button" className={styles.unit} aria-pressed={isSelected} onClick={() => onSelect(type)}>
        <span className={styles.chips}>
          <span className={text.oneLine}>
            {isSelected ? (
              <>
                <span className={styles.long}>{say('已选中强化', 'Selected')}</span>
                <span className={styles.short}>{say('选中', 'Sel')}</span>
              </>
            ) : (
              rowName
            )}
          </span>
          <span>
            Lv.{tier} · {totalStatPoints(stats)}/{getDoctrineTierInfo(tier).maxStatPoints}
            {say('点', ' pts')}
          </span>
        </span>
        <span className={styles.picture} data-tone={UNIT_GLOWS[type] ?? (view.isRed ? 'cinnabar' : 'azure')}>
          <Picture src={doctrinePortraitUrl(view.isRed, type)} />
        </span>
        <b>{minionName(type, view.isRed)}</b>
        <small className={text.oneLine}>{say(roleTagZh, roleTagEn)}</small>
        <small className={text.oneLine}>{translate(turretNoteZh)}</small>
      </button>
      {isDoctrineSpecialType(type) ? <Pick {...card} type={type} /> : <Count {...card} type={type} />}
    </div>
  );
}

/**
 * Changes how many minions of a base type the lane has, always together with one other base type.
 */
function Count({ type, view, scheme, isCooling, onEdit }: CardProps<DoctrineBaseType>) {
  const { composition } = scheme;
  // Checking the stepped type is enough, because the other one can't leave the range of one to
  // four. A type that may grow has at most 3 of the six, so the others share at least 3 and the
  // larger of them has 2 or more to give from.
  const stepper = (step: 1 | -1) => ({
    disabled: !view.mayCommand || isCooling || !mayStepCount(composition, type, step),
    // Melee 1, ranged 2 and mage 3 become 2, 2, 2 when melee grows, because the mages are the
    // largest other group. The spread keeps the special unit of the lane.
    onClick: () => onEdit({ ...scheme, composition: stepCount(composition, type, step) }),
  });
  return (
    <div className={styles.count}>
      <IconButton
        glyph="plus"
        label={say('增加数量（每类上限4，总数6）', 'Increase count')}
        {...stepper(1)}
      />
      <b>
        {composition[type]}/{DOCTRINE_LIMITS.waveSize}
      </b>
      <IconButton
        glyph="minus"
        label={say('减少数量（每类最少保留1只）', 'Decrease count (min 1)')}
        {...stepper(-1)}
      />
    </div>
  );
}

/**
 * A lane has a single special unit, so picking one replaces the one before and no unpicking is
 * needed.
 */
function Pick({ type, view, scheme, isCooling, onEdit }: CardProps<DoctrineSpecialType>) {
  const isPicked = scheme.specialUnit === type;
  // The cooldown is named as the reason only to a viewer who could otherwise choose. For others
  // the button keeps its usual words and is just disabled.
  const offer = view.mayCommand && isCooling ? say('冷却中', 'On CD') : say('选用出战', 'Select');
  // The picked type stays enabled, so it isn't shown as unavailable. Clicking it gives a scheme
  // with the same content, which changes nothing.
  return (
    <Button
      size="small"
      variant={isPicked ? 'jade' : 'ink'}
      className={styles.pick}
      disabled={!isPicked && (!view.mayCommand || isCooling)}
      onClick={() => onEdit({ ...scheme, specialUnit: type })}
    >
      <span className={styles.long}>
        {isPicked ? say('本路已选出战 (1/1)', 'Active Special (1/1)') : offer}
      </span>
      <span className={styles.short}>{isPicked ? say('已出战', 'Active') : offer}</span>
    </Button>
  );
}

/** A banner beside the cards that shows whose minions these are. */
export function MinionSideBanner({ isRed }: { isRed: boolean }) {
  // The disc finds its gradient by id, and ids count for the whole page, so no other element may
  // use this one. The English word is set smaller, 19 instead of 30, because its letters need more
  // of the fixed height.
  return (
    <svg
      className={styles.banner}
      viewBox="0 0 48 300"
      data-tone={isRed ? 'cinnabar' : 'jade'}
      aria-hidden="true"
    >
      <path
        d="M24 0v200M24 210l-8 70M24 210v80M24 210l8 70"
        stroke="var(--cinnabar-deep)"
        strokeWidth={3}
        strokeLinecap="round"
      />
      <rect
        x={4}
        y={26}
        width={40}
        height={112}
        rx={20}
        fill={isRed ? 'var(--cinnabar-light)' : 'var(--gold-light)'}
        stroke="var(--gold-deep)"
        strokeWidth={2}
      />
      <text
        x={24}
        y={82}
        writingMode="tb"
        textAnchor="middle"
        fontSize={say(30, 19)}
        fontFamily="var(--font-title)"
        fill="var(--text-on-gold)"
      >
        {isRed ? say('妖兵', 'Demon') : say('仙兵', 'Celestial')}
      </text>
      <path d="m24 146 7 7-7 7-7-7z" fill="var(--gold)" />
      <radialGradient id="minion-banner-disc" cx="35%" cy="30%">
        <stop stopColor="var(--tone)" />
        <stop offset="1" stopColor="var(--tone-deep)" />
      </radialGradient>
      <circle
        cx={24}
        cy={190}
        r={19}
        fill="url(#minion-banner-disc)"
        stroke="var(--tone-deep)"
        strokeWidth={3}
      />
      <circle cx={24} cy={190} r={12} fill="none" stroke="var(--tone-light)" strokeDasharray="3 3" />
      <circle cx={24} cy={190} r={5} fill="var(--ink-0)" />
    </svg>
  );
}
