/*
 * Lets the player choose avatar, frame, title and signature. The current choice comes in as
 * `looks`, and nothing is changed here: a click hands just the changed field to `onSave`, while
 * typing a signature goes through `onEdit` until the button saves it. The frames on offer depend
 * on the account's items, which are asked for separately.
 */
import { apiClient } from '#app/account/api-client';
import { useAnswer } from '#app/shell/use-answer';
import { UI_HEROES } from '#catalog/heroes/hero-catalog';
import { type RoleLooks, shownSignature } from '#shared/account-api/roles';
import { playerTitleName } from '#shared/economy/player-titles';
import type { TextPair } from '#shared/text/text-pair';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { Segmented } from '#ui/controls/segmented.tsx';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Heading } from '#ui/surfaces/panel.tsx';
import styles from './account-tab.module.css';
import { getAvatarFrame, wearableFrames } from './avatar-frames';

interface WardrobeProps {
  /**
   * Also holds the signature while it is being typed, so the parent has to put each `onEdit`
   * change back into it.
   */
  looks: RoleLooks;
  /** An empty entry stands for no title. */
  titles: readonly string[];
  saving: boolean;
  /** Names of frames that differ from the usual ones. */
  frameNames?: ReadonlyMap<string, TextPair>;
  /** The signature is saved after typing; every other choice immediately. */
  onEdit: (change: Partial<RoleLooks>) => void;
  onSave: (change: Partial<RoleLooks>) => unknown;
}

/** A gift of a moment ago may have brought a frame. */
const askForAssets = () => apiClient.loggedIn && apiClient.assets();

export function Wardrobe({ looks, titles, saving, frameNames, onEdit, onSave }: WardrobeProps) {
  const { say, zh } = useI18n();
  // Until the assets arrive, or when nobody is logged in, the item list counts as empty and only
  // the frames open to everyone appear.
  const assets = useAnswer(askForAssets);
  // The empty title has no name to show, so its label becomes "None".
  const titleOptions = titles.map((value) => ({
    value,
    label: playerTitleName(value, zh) || say('无', 'None'),
  }));
  // The selected frame is looked up with `getAvatarFrame`, so a stored id that is unknown still
  // marks a card, the fallback frame. Names from `frameNames` go before the built-in ones. Spaces
  // around the signature are cut only on saving, because trimming while typing would swallow the
  // space between two words.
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
              onClick={() => onSave({ avatarHeroId: id })}
            >
              <HeroAvatar heroId={id} size={48} />
            </Card>
          ))}
        </div>
      </section>
      <section>
        <Heading>{say('头像框', 'Frame')}</Heading>
        <div className={styles.frames}>
          {wearableFrames(assets?.items ?? []).map(({ id, name }) => (
            <Card
              key={id}
              selected={id === getAvatarFrame(looks.avatarFrame).id}
              onClick={() => onSave({ avatarFrame: id })}
            >
              <HeroAvatar heroId={looks.avatarHeroId} frame={id} size={48} />
              {say(...(frameNames?.get(id) ?? name))}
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
          onChange={(equippedTitle) => onSave({ equippedTitle })}
        />
      </section>
      <section>
        <Heading>{say('签名', 'Signature')}</Heading>
        <div className={styles.signature}>
          <TextField
            hideLabel
            label={say('签名', 'Signature')}
            maxLength={40}
            value={shownSignature(looks.signature)}
            onChange={(signature) => onEdit({ signature })}
          />
          <Button
            variant="gold"
            waiting={saving}
            onClick={() => onSave({ signature: looks.signature.trim() })}
          >
            {say('保存', 'Save')}
          </Button>
        </div>
      </section>
    </div>
  );
}
