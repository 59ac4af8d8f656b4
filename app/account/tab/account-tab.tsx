import { useEffect } from 'react';
import { useStore } from 'zustand';
import { useAccount } from '#app/account/account-model';
import { heroCardImageUrl } from '#catalog/heroes/hero-art';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { playerTitleName } from '#shared/economy/player-titles';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import { Badge } from '#ui/surfaces/badge.tsx';
import { Heading, Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './account-tab.module.css';
import type { AccountTabModel } from './account-tab-model';
import { AVATAR_FRAMES, getAvatarFrame } from './avatar-frames';

export function AccountTab({ model }: { model: AccountTabModel }) {
  useEffect(() => void model.refreshAccount(), [model]);
  return (
    <div className={styles.tab}>
      <RoleCard model={model} />
      <Wardrobe model={model} />
    </div>
  );
}

function RoleCard({ model }: { model: AccountTabModel }) {
  const { say, zh } = useI18n();
  const { role, looks } = useStore(model.store);
  const { summonerName, level } = useAccount(({ profile }) => profile);
  return (
    <Panel className={styles.card}>
      <Picture src={heroCardImageUrl(looks.avatarHeroId)} className={styles.art} />
      <HeroAvatar heroId={looks.avatarHeroId} frame={getAvatarFrame(looks.avatarFrame).id} size={76} />
      <h3>{role?.name ?? summonerName}</h3>
      {looks.equippedTitle && <Badge tone="gold">{playerTitleName(looks.equippedTitle, zh)}</Badge>}
      <p
        className={text.faint}
      >{`Lv.${level} · ${role ? `ID ${role.roleId}` : say('本地试玩', 'Local guest')}`}</p>
      <p className={text.soft}>{looks.signature}</p>
      <Button size="small" glyph="edit" onClick={() => model.openRenameEditor()}>
        {say('修改道号', 'Change name')}
      </Button>
    </Panel>
  );
}

function Wardrobe({ model }: { model: AccountTabModel }) {
  const { say, zh } = useI18n();
  const { looks, titles, savingProfile } = useStore(model.store);
  const titleOptions = [
    { value: '', label: say('无', 'None') },
    ...titles.map((value) => ({ value, label: playerTitleName(value, zh) })),
  ];
  return (
    <div className={styles.wardrobe}>
      <section>
        <Heading>{say('头像', 'Avatar')}</Heading>
        <div className={styles.choices}>
          {UI_HEROES.map(({ id, nameZh, nameEn }) => (
            <Card
              key={id}
              title={say(nameZh, nameEn)}
              selected={id === looks.avatarHeroId}
              onClick={() => model.saveRoleProfile({ avatarHeroId: id })}
            >
              <HeroAvatar heroId={id} size={48} />
            </Card>
          ))}
        </div>
      </section>
      <section>
        <Heading>{say('头像框', 'Frame')}</Heading>
        <div className={styles.frames}>
          {AVATAR_FRAMES.map(({ id, name }) => (
            <Card
              key={id}
              selected={id === getAvatarFrame(looks.avatarFrame).id}
              onClick={() => model.saveRoleProfile({ avatarFrame: id })}
            >
              <HeroAvatar heroId={looks.avatarHeroId} frame={id} size={48} />
              {say(...name)}
            </Card>
          ))}
        </div>
      </section>
      <section>
        <Heading>{say('称号', 'Title')}</Heading>
        <Segmented
          label={say('称号', 'Title')}
          options={titleOptions}
          value={looks.equippedTitle}
          onChange={(equippedTitle) => model.saveRoleProfile({ equippedTitle })}
        />
      </section>
      <section>
        <Heading>{say('签名', 'Signature')}</Heading>
        <div className={styles.signature}>
          <TextField
            hideLabel
            label={say('签名', 'Signature')}
            maxLength={40}
            value={looks.signature}
            onChange={(signature) => model.editLooks({ signature })}
          />
          <Button variant="gold" waiting={savingProfile} onClick={() => model.saveRoleProfile()}>
            {say('保存', 'Save')}
          </Button>
        </div>
      </section>
    </div>
  );
}
