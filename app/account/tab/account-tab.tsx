/*
 * Shows the player's card together with the wardrobe, both fed by the same model store. A change
 * in the wardrobe goes to editLooks or saveRoleProfile, and either one updates `looks` at once, so
 * the card shows it before the server has it. The role in the store is missing until
 * refreshAccount has its reply; until then the card relies on the account profile.
 */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { useAccount } from '#app/account/account-model';
import { heroCardImageUrl } from '#catalog/heroes/hero-art';
import { shownSignature } from '#shared/account-api/roles';
import { playerTitleName } from '#shared/economy/player-titles';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Picture } from '#ui/pictures/picture.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import styles from './account-tab.module.css';
import type { AccountTabModel } from './account-tab-model';
import { getAvatarFrame } from './avatar-frames';
import { Wardrobe } from './wardrobe.tsx';

export function AccountTab({ model }: { model: AccountTabModel }) {
  const { looks, titles, savingProfile } = useStore(model.store);
  // Runs on opening and again for another model. `void` keeps the promise from being returned,
  // since React expects an effect to return nothing or a cleanup function.
  useEffect(() => void model.refreshAccount(), [model]);
  // The empty title placed before the others stands for wearing none: RoleCard leaves out the
  // badge for it.
  return (
    <div className={styles.tab}>
      <RoleCard model={model} />
      <Wardrobe
        looks={looks}
        titles={['', ...titles]}
        saving={savingProfile}
        onEdit={(change) => model.editLooks(change)}
        onSave={(change) => model.saveRoleProfile(change)}
      />
    </div>
  );
}

function RoleCard({ model }: { model: AccountTabModel }) {
  const { say, zh } = useI18n();
  const { role, looks } = useStore(model.store);
  // The role's id fills in only if the profile has none. With neither, the line below calls the
  // player a local guest.
  const { summonerName, level, roleId = role?.roleId } = useAccount(({ profile }) => profile);
  // The name from the role comes first because a rename puts the new role into the store right
  // away, while the profile changes only if the host passes it on.
  return (
    <Panel className={styles.card}>
      <Picture src={heroCardImageUrl(looks.avatarHeroId)} className={styles.art} />
      <HeroAvatar heroId={looks.avatarHeroId} frame={getAvatarFrame(looks.avatarFrame).id} size={76} />
      <h3>{role?.name ?? summonerName}</h3>
      {looks.equippedTitle && <Badge tone="gold">{playerTitleName(looks.equippedTitle, zh)}</Badge>}
      <p
        className={text.faint}
      >{`Lv.${level} · ${roleId ? `ID ${roleId}` : say('本地试玩', 'Local guest')}`}</p>
      <p className={text.soft}>{shownSignature(looks.signature)}</p>
      <div className={styles.buttons}>
        <Button size="small" glyph="edit" onClick={() => model.openRenameEditor()}>
          {say('修改道号', 'Change name')}
        </Button>
        <IconButton
          glyph="help"
          label={say('客服与反馈', 'Help & feedback')}
          onClick={() => model.showDialog('feedback')}
        />
      </div>
    </Panel>
  );
}
