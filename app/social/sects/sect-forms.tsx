/*
 * Holds the form that founds a sect and the one that changes its settings. Both give their values
 * and an edit function to TermFields, which has no state, so the shared fields behave alike. The
 * founding form is one whole draft, while the settings form keeps only what the officer touched
 * and lays it over the sect from the server. Saving doesn't clear those edits directly; they go
 * once the server's values match them.
 */
import { useState } from 'react';
import layout from '#app/collection/prep/prep.module.css';
import { useChoice } from '#app/collection/prep/use-visit';
import { CurrencyGlyph } from '#app/economy/currency-marks.tsx';
import type { OwnSect, SectCharter, SectSettings } from '#shared/account-api/sects';
import { MAX_ACCOUNT_LEVEL } from '#shared/economy/progression';
import { SECT_CRESTS, SECT_FOUNDING_GOLD, SECT_TEXT_LIMITS } from '#shared/social/sect-rules';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { Select, SettingRow, TextField } from '#ui/controls/fields.tsx';
import { Switch } from '#ui/controls/switch.tsx';
import { say } from '#ui/language/i18n';
import { useI18n } from '#ui/language/use-i18n';
import { SECT_PRESETS, sectText } from './preset-texts';
import { createSect, saveSectSettings, startFormingSect, trimTexts } from './sect-actions';
import { Crest } from './sect-marks.tsx';
import { useSects } from './sect-model';
import styles from './sects.module.css';

/**
 * What both forms share. Leaving out the announcement lets a charter, which is written before
 * there is a sect to address, fit as well.
 */
type Terms = Omit<SectSettings, 'announcement'>;

/**
 * A function and not a constant, so that say picks the presets in the language in use at the time
 * of the call.
 */
const newCharter = (): SectCharter => ({
  nameZh: '',
  regionTag: say(...SECT_PRESETS.regionTag),
  mottoZh: say(...SECT_PRESETS.motto),
  crestId: 4,
  autoApprove: true,
  minLevel: 1,
});
/**
 * Starts at 1, as step counts from 0: the first entry is "Lv.1" and the last is MAX_ACCOUNT_LEVEL.
 */
const LEVELS = Array.from({ length: MAX_ACCOUNT_LEVEL }, (_, step) => ({
  value: step + 1,
  label: `Lv.${step + 1}`,
}));

export function FoundSectForm() {
  const { say } = useI18n();
  // False as well while the status hasn't loaded, so the buttons are open until a sect is known.
  const hasSect = useSects(({ status }) => Boolean(status?.sectId));
  const [form, setForm] = useChoice('charter', newCharter());
  const edit = (change: Partial<SectCharter>) => setForm({ ...form, ...change });
  // Handed to the actions as their callback, so the name is cleared only after success. A refused
  // form keeps it for another try.
  const forgetName = () => edit({ nameZh: '' });
  // Both buttons send the same form. The first starts a group that needs supporters, the second
  // founds the sect at once for the price it shows.
  return (
    <div className={styles.form}>
      <TextField
        label={say('宗门名号', 'Sect name')}
        maxLength={SECT_TEXT_LIMITS.name}
        value={form.nameZh}
        onChange={(nameZh) => edit({ nameZh })}
      />
      <TextField
        label={say('所在仙域', 'Home realm')}
        maxLength={SECT_TEXT_LIMITS.regionTag}
        value={form.regionTag}
        onChange={(regionTag) => edit({ regionTag })}
      />
      <TermFields {...{ form, edit }} />
      <div className={styles.actions}>
        <Button disabled={hasSect} onClick={() => startFormingSect(form, forgetName)}>
          {say('免费发起筹备', 'Gather 5 for free')}
        </Button>
        <Button variant="gold" disabled={hasSect} onClick={() => createSect(form, forgetName)}>
          {say('创立宗门', 'Found now')}
          <CurrencyGlyph currency="spirit_stone" />
          {SECT_FOUNDING_GOLD}
        </Button>
      </div>
    </div>
  );
}

/**
 * Fields show the current settings of the sect until the officer edits them, so that updates from the server
 * do not overwrite unsaved text.
 */
export function SectSettingsForm({ sect }: { sect: OwnSect }) {
  const { say } = useI18n();
  // Only touched fields have a key here. An untouched field has none, which is how it goes on
  // following the server.
  const [edits, setEdits] = useState<Partial<SectSettings>>({});
  const { announcement, autoApprove, minLevel, crestId } = sect;
  // The motto is compared and edited as it is shown, so a preset counts in the reader's language
  // and not as it is stored.
  const saved = { mottoZh: sectText(sect.mottoZh), announcement, autoApprove, minLevel, crestId };
  // With minLevel 1 saved and { minLevel: 5 } edited, the form shows 5, while an announcement
  // changed by another officer still comes through. The spread also keeps the key order of saved,
  // which the comparison of JSON texts below needs.
  const form = { ...saved, ...edits };
  // After saving, the edits are dropped, so that later changes by other officers are shown and not
  // overwritten.
  if (Object.keys(edits).length > 0 && JSON.stringify(form) === JSON.stringify(saved)) setEdits({});
  const edit = (change: Partial<SectSettings>) => setEdits({ ...edits, ...change });
  const save = () => {
    // As they will be saved. Otherwise, an edit that ends in a space would never be dropped.
    setEdits(trimTexts(edits));
    // Sends all fields, not only the edited ones, and saveSectSettings trims them itself. If the
    // request fails, the edits no longer match nothing but stay in the form, ready to be sent
    // again.
    void saveSectSettings(form);
  };
  return (
    <div className={styles.form}>
      <TextField
        label={say('宗门公告', 'Announcement')}
        className={styles.across}
        maxLength={SECT_TEXT_LIMITS.announcement}
        value={form.announcement}
        onChange={(announcement) => edit({ announcement })}
      />
      <TermFields {...{ form, edit }} />
      <div className={styles.actions}>
        <Button variant="gold" onClick={save}>
          {say('保存设置', 'Save settings')}
        </Button>
      </div>
    </div>
  );
}

/**
 * Each field reports only its own change, and the caller merges it into its form.
 */
function TermFields({ form, edit }: { form: Terms; edit: (change: Partial<Terms>) => void }) {
  const { say } = useI18n();
  const instant = say('免审批直入', 'Instant Join');
  const level = say('最低等级', 'Minimum level');
  // The crests are cards rather than a list of names, so the chosen one is marked by comparing its
  // id with the form.
  return (
    <>
      <TextField
        label={say('宗门宣言', 'Motto')}
        className={styles.across}
        maxLength={SECT_TEXT_LIMITS.motto}
        value={form.mottoZh}
        onChange={(mottoZh) => edit({ mottoZh })}
      />
      <div className={`${styles.across} ${layout.wrap}`}>
        {SECT_CRESTS.map((crestId) => (
          <Card
            key={crestId}
            aria-label={say(`宗徽 ${crestId}`, `Crest ${crestId}`)}
            selected={crestId === form.crestId}
            className={layout.line}
            onClick={() => edit({ crestId })}
          >
            <Crest crestId={crestId} size={44} />
          </Card>
        ))}
      </div>
      <SettingRow label={instant}>
        <Switch
          label={instant}
          checked={form.autoApprove}
          onChange={(autoApprove) => edit({ autoApprove })}
        />
      </SettingRow>
      <SettingRow label={level}>
        <Select
          label={level}
          hideLabel
          options={LEVELS}
          value={form.minLevel}
          onChange={(minLevel) => edit({ minLevel })}
        />
      </SettingRow>
    </>
  );
}
