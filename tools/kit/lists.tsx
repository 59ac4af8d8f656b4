/*
 * Shows lists and the states that can take their place: empty, failed and loading. Lists arranges
 * the panels, Friends fills rows from the hero catalog, and Wares fills a grid of cards that can
 * be chosen. Wares is also used in the sample store window, where it keeps a choice of its own.
 */
import { useState } from 'react';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { InventoryItemIcon } from '#ui/icons/icons.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Empty, Failed, List, Loading, Row } from '#ui/surfaces/list.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import styles from './kit.module.css';

/**
 * Each entry holds an id, a card tone, and the Chinese and English names, in that order. The id is
 * the list key, the value of the choice and the picture's id at once, so it must be unique. "as
 * const" keeps the tones as literal types instead of widening them to string.
 */
const WARES = [
  ['spirit_chest', 'jade', '灵蕴宝箱', 'Spirit chest'],
  ['hero_choice_pack', 'gold', '英雄自选', 'Hero pack'],
  ['honor_crystal', 'violet', '荣耀水晶', 'Crystal'],
  ['hero_fragment', 'azure', '英雄碎片', 'Hero shard'],
  ['draw_voucher', 'cinnabar', '夺宝券', 'Voucher'],
  ['rename_scroll', 'plain', '更名帖', 'Rename scroll'],
] as const;

export function Lists() {
  const { say } = useI18n();
  return (
    <>
      <Panel title={say('道友', 'Friends')}>
        <Friends />
      </Panel>
      <Panel>
        <Empty
          glyph="mail"
          title={say('暂无仙邮', 'No mail')}
          hint={say('奖励与来信都会送到这里', 'Rewards and letters arrive here')}
        />
      </Panel>
      <Panel>
        <Failed message={say('服务暂时不可用', 'The service is not available')} onRetry={() => {}} />
      </Panel>
      <Panel title={say('珍宝', 'Wares')} className={styles.wide}>
        <Wares />
      </Panel>
      <Panel inset>
        <Loading />
      </Panel>
    </>
  );
}

function Friends() {
  const { say } = useI18n();
  // Index 0 is falsy, so the highlighted first row gets the "jade" button and the other two get
  // "ink".
  return (
    <List items={UI_HEROES.slice(0, 3)} keyOf={({ id }) => id} empty={null}>
      {(hero, index) => (
        <Row
          picture={<HeroAvatar heroId={hero.id} size={40} />}
          title={say(hero.nameZh, hero.nameEn)}
          detail={say(hero.titleZh, hero.titleEn)}
          highlighted={index === 0}
        >
          <Button size="small" variant={index ? 'ink' : 'jade'}>
            {say('邀请', 'Invite')}
          </Button>
        </Row>
      )}
    </List>
  );
}

export function Wares() {
  const { say } = useI18n();
  // The state belongs to each mounted copy, and the starting value must be an id from WARES for a
  // card to be selected at first.
  const [chosen, setChosen] = useState('hero_choice_pack');
  // The tone also decides what can be clicked: "plain" disables a card, which here applies to the
  // rename scroll.
  return (
    <List items={WARES} keyOf={([id]) => id} empty={null} className={styles.cards}>
      {([id, tone, zh, en]) => (
        <Card
          tone={tone}
          selected={id === chosen}
          disabled={tone === 'plain'}
          className={styles.card}
          onClick={() => setChosen(id)}
        >
          <InventoryItemIcon itemId={id} size={64} />
          {say<string>(zh, en)}
        </Card>
      )}
    </List>
  );
}
