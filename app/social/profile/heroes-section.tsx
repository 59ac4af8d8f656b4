/*
 * Lists the player's heroes with their mastery and lets one of them be chosen for the profile's
 * showcase. The choice is written to the card through model.updateCard, and the highlighted row
 * follows from the showcased hero that useOwnProfile gives back. MasteryAvatar and MasteryBadge
 * are exported so that other views can show mastery in the same way.
 */
import layout from '#app/shell/window-layout.module.css';
import { ROLE_NAMES_ZH } from '#catalog/heroes/hero-record';
import { Button } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { showToast } from '#ui/layers/toast-store';
import { Badge } from '#ui/marks/badge.tsx';
import { Row } from '#ui/surfaces/list.tsx';
import { type HeroStanding, masteryBadgeFor } from './profile-figures';
import { type SectionProps, useOwnProfile } from './use-own-profile';

/**
 * The lowest level with a golden frame: level 4 is gold, level 3 is still blue.
 */
const GILDED_FROM_LEVEL = 4;

export function HeroesSection({ model }: SectionProps) {
  const { say } = useI18n();
  const { heroes, showcased, isMobile } = useOwnProfile(model);
  // Called as a plain function for each hero and not rendered as a component, so it must not use
  // hooks: the number of calls changes with the list.
  const rowOf = (standing: HeroStanding) => {
    const { hero, level, games, winRate } = standing;
    const { id, nameZh, nameEn } = hero;
    const isShown = id === showcased.id;
    // Without games there is no rate to speak of, so dashes are shown and not 0%.
    const rate = games > 0 ? `${winRate}%` : '--';
    const show = () => {
      model.updateCard({ showcaseHeroId: id });
      showToast(say(`主页展示已切换为「${nameZh}」`, `Showcase set to ${nameEn}`));
    };
    return (
      <Row
        key={id}
        highlighted={isShown}
        picture={<MasteryAvatar standing={standing} size={isMobile ? 38 : 48} />}
        title={
          <>
            {say(nameZh, nameEn)} <MasteryBadge level={level} />
          </>
        }
        detail={say(
          `${ROLE_NAMES_ZH[hero.role]} · ${games}场 · ${rate}`,
          `${hero.role} · ${games}G · ${rate}`,
        )}
      >
        <Button size="small" variant={isShown ? 'quiet' : 'ink'} onClick={show}>
          {isShown ? say('★ 当前主页展示', '★ Showcased') : say('设为主页展示', 'Set Showcase')}
        </Button>
      </Row>
    );
  };
  return <div className={layout.scroll}>{heroes.map(rowOf)}</div>;
}

export function MasteryAvatar({ standing: { hero, level }, size }: { standing: HeroStanding; size: number }) {
  return (
    <HeroAvatar
      heroId={hero.id}
      size={size}
      shape="square"
      frame={level >= GILDED_FROM_LEVEL ? 'gold' : 'blue'}
    />
  );
}

export function MasteryBadge({ level }: { level: number }) {
  const [zh, en, tone] = masteryBadgeFor(level);
  return <Badge tone={tone}>{useI18n().say(zh, en)}</Badge>;
}
