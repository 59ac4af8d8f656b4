import type { CSSProperties } from 'react';
import type { BattleView } from '#app/battle/battle-view';
import { isZh, say, spellSign } from '#app/plain-hud/texts';
import { CharacterTile, ItemTile } from '#app/plain-hud/tiles.tsx';
import { canRankUpSkill } from '#core/combat/skill-ranks';
import { SUMMONER_SPELLS } from '#core/content/catalogs/spell-catalog';
import { HERO_DATA_TABLE } from '#core/heroes/data/hero-data-table';
import { SKILL_KEYS } from '#core/model/basics';
import { formatKeyCodeLabel } from '#shared/input/keybinds';
import type { HudSnapshot } from '#shared/view/hud-snapshot';
import type { SelfHeroHudDetail } from '#shared/view/self-hero-hud-detail';

interface ActionBarProps {
  view: BattleView;
  self: SelfHeroHudDetail;
  snapshot: HudSnapshot;
  onShop: () => void;
}

export function ActionBar({ view, self, snapshot, onShop }: ActionBarProps) {
  const { input } = view;
  const hero = HERO_DATA_TABLE.get(self.heroId);
  const { keys, localSpells } = input;
  const skillKeys = [keys.skill_q, keys.skill_w, keys.skill_e, keys.skill_r];
  return (
    <footer className="bar">
      <div className="bar-self">
        <CharacterTile heroId={self.heroId} level={self.level} />
        <dl className="bar-stats">
          <Stat label={say('攻', 'AD')} value={self.ad} />
          <Stat label={say('法', 'AP')} value={self.ap} />
          <Stat label={say('甲', 'AR')} value={self.armor} />
          <Stat label={say('抗', 'MR')} value={self.mr} />
          <Stat label={say('速', 'MS')} value={self.moveSpeed} />
          <Stat label={say('刀', 'CS')} value={self.cs} />
        </dl>
      </div>
      <div className="bar-middle">
        <div className="skills">
          {SKILL_KEYS.map((key, slot) => {
            const skill = hero?.skills[key];
            const rank = self.skillLevels[slot] ?? 0;
            return (
              <SkillButton
                key={key}
                view={view}
                self={self}
                slot={slot}
                keyLabel={formatKeyCodeLabel(skillKeys[slot] ?? '')}
                label={skill?.name.slice(0, 2) ?? key}
                title={`${skill?.name ?? key}\n${skill?.description ?? ''}`}
                rank={rank}
                canLevelUp={self.skillPoints > 0 && canRankUpSkill(self.level, slot, rank)}
              />
            );
          })}
          {localSpells.map((spellId, index) => (
            <SkillButton
              key={spellId}
              view={view}
              self={self}
              slot={4 + index}
              keyLabel={formatKeyCodeLabel(index === 0 ? keys.spell_d : keys.spell_f)}
              label={spellSign(spellId, SUMMONER_SPELLS.get(spellId)?.shortName ?? '')}
              title={SUMMONER_SPELLS.get(spellId)?.description ?? spellId}
              isSpell
            />
          ))}
        </div>
        <Gauge className="hp" value={self.hp} max={self.maxHp} />
        {self.maxMp > 0 && <Gauge className="mp" value={self.mp} max={self.maxMp} />}
      </div>
      <div className="bar-bag">
        <div className="bag">
          {self.items.map((numericId, index) => (
            // Slots have no identity of their own.
            // biome-ignore lint/suspicious/noArrayIndexKey: the place is the identity
            <button type="button" key={index} onClick={() => input.triggerSkillFromHud(6 + index)}>
              <ItemTile numericId={numericId} cooldownSec={self.cooldownsSec[6 + index]} />
            </button>
          ))}
        </div>
        <button type="button" className={`gold ${self.inShopZone ? 'open' : ''}`} onClick={onShop}>
          {say('商店', 'Shop')} ({formatKeyCodeLabel(keys.shop)}) <b>{Math.floor(self.gold)}</b>
        </button>
        <p className="kda">
          {self.kills} / {self.deaths} / {self.assists}
          {snapshot.isLocalSession ? '' : ` · ${snapshot.rttMs} ms`}
        </p>
      </div>
    </footer>
  );
}

function Stat({ label, value }: { label: string; value: number }) {
  return (
    <div>
      <dt>{label}</dt>
      <dd>{Math.round(value)}</dd>
    </div>
  );
}

interface SkillButtonProps {
  view: BattleView;
  self: SelfHeroHudDetail;
  slot: number;
  keyLabel: string;
  label: string;
  title: string;
  rank?: number;
  canLevelUp?: boolean;
  isSpell?: boolean;
}

function SkillButton(props: SkillButtonProps) {
  const { view, self, slot, keyLabel, label, title, rank, canLevelUp, isSpell } = props;
  const { input } = view;
  const cooldown = self.cooldownsSec[slot] ?? 0;
  const whole = self.skillMaxCooldownsSec[slot] || cooldown || 1;
  const isDry = (self.skillCosts[slot] ?? 0) > self.mp;
  const isOff = rank === 0 || cooldown > 0.05 || isDry;
  const style = { '--cooling': `${Math.min(1, cooldown / whole) * 360}deg` } as CSSProperties;
  return (
    <div className="skill-slot">
      {canLevelUp && (
        <button
          type="button"
          className="level-up"
          aria-label={say('升级技能', 'Learn')}
          onClick={() => input.triggerLevelUpFromHud(slot)}
        >
          +
        </button>
      )}
      <button
        type="button"
        className={`skill ${isSpell ? 'spell' : ''} ${isOff ? 'off' : ''} ${isDry ? 'dry' : ''}`}
        style={style}
        title={title}
        onClick={() => input.triggerSkillFromHud(slot)}
        onPointerEnter={() => input.setHoveredSkillSlot(slot)}
        onPointerLeave={() => input.setHoveredSkillSlot(undefined)}
      >
        <span>{isZh || isSpell ? label : keyLabel}</span>
        {cooldown > 0.05 && <b>{cooldown >= 1 ? Math.ceil(cooldown) : cooldown.toFixed(1)}</b>}
        {(isZh || isSpell) && <kbd>{keyLabel}</kbd>}
      </button>
      {rank !== undefined && <meter className="rank" min={0} max={slot === 3 ? 3 : 5} value={rank} />}
    </div>
  );
}

function Gauge({ className, value, max }: { className: string; value: number; max: number }) {
  return (
    <div className={`gauge ${className}`}>
      <div style={{ width: `${(100 * value) / Math.max(1, max)}%` }} />
      <span>
        {Math.round(value)} / {Math.round(max)}
      </span>
    </div>
  );
}
