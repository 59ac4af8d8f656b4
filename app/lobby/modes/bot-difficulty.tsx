import { useSelections } from '#app/shell/selections-model';
import { aiTierNames } from '#catalog/ai-tier-cards';
import { resolveTierSpec } from '#core/bots/difficulty/realms';
import { GAME_MODE_OPTIONS } from '#shared/matchmaking/game-modes';
import { Select } from '#ui/controls/fields.tsx';
import { useI18n } from '#ui/language/use-i18n';

interface BotDifficultyProps {
  value: string;
  hideLabel?: boolean;
  disabled?: boolean;
  onChange: (aiTier: string) => void;
}

/** How good the bots of an online match are. Realms, which only matches on the device have, count as the nearest. */
export function BotDifficulty({ value, ...field }: BotDifficultyProps) {
  const { say } = useI18n();
  const options = GAME_MODE_OPTIONS.aiTiers.map((id: string) => ({
    value: id,
    label: say(...aiTierNames(id)!),
  }));
  return (
    <Select
      label={say('人机难度', 'Difficulty')}
      options={options}
      value={resolveTierSpec(value).tier}
      {...field}
    />
  );
}

/** Also for the next match against bots on the device. */
export function chooseDifficulty(aiTier: string): void {
  useSelections.setState({ aiTier });
}
