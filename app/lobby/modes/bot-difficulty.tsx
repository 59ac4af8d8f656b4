import { aiTierNames } from '#catalog/ai-tier-cards';
import { GAME_MODE_OPTIONS } from '#shared/matchmaking/game-modes';
import { Select } from '#ui/controls/fields.tsx';
import { useI18n } from '#ui/language/use-i18n';

interface BotDifficultyProps {
  value: string;
  hideLabel?: boolean;
  disabled?: boolean;
  onChange: (aiTier: string) => void;
}

/** How good the bots of an online match are. */
export function BotDifficulty(props: BotDifficultyProps) {
  const { say } = useI18n();
  return (
    <Select
      label={say('人机难度', 'Difficulty')}
      options={GAME_MODE_OPTIONS.aiTiers.map((value: string) => ({
        value,
        label: say(...aiTierNames(value)!),
      }))}
      {...props}
    />
  );
}
