/*
 * Draws the lists of the sect window: the directory with its join pane, the sects still forming,
 * and the ranking. They read the same store, and a reload error replaces a list only if that list
 * was never loaded. Rows and cards start the join and support actions, whose results come back
 * through the store. The search, the selection and the join message are kept through useChoice
 * rather than in plain component state.
 */
import layout from '#app/collection/prep/prep.module.css';
import { useChoice } from '#app/collection/prep/use-visit';
import { useLobby } from '#app/shell/lobby-model';
import type { FormingSect, SectSummary } from '#shared/account-api/sects';
import { SECT_TEXT_LIMITS } from '#shared/social/sect-rules';
import { Button } from '#ui/controls/button.tsx';
import { Card } from '#ui/controls/card.tsx';
import { TextField } from '#ui/controls/fields.tsx';
import { Checkbox } from '#ui/controls/switch.tsx';
import { formatNumber } from '#ui/language/amounts';
import { useI18n } from '#ui/language/use-i18n';
import { Badge } from '#ui/marks/badge.tsx';
import { Empty, List, Row } from '#ui/surfaces/list.tsx';
import { Panel } from '#ui/surfaces/panel.tsx';
import { classNames } from '#ui/theme/class-names';
import text from '#ui/theme/text.module.css';
import { sectText } from './preset-texts';
import { applyToJoinSect, toggleFormingSupport } from './sect-actions';
import { Crest } from './sect-marks.tsx';
import { filterSects, rankSects, reloadSectData, showSectTab, useSects } from './sect-model';
import styles from './sects.module.css';

export function SectDirectory() {
  const { say } = useI18n();
  const { directory, error } = useSects();
  const [search, setSearch] = useChoice('sectSearch', '');
  const [instantOnly, setInstantOnly] = useChoice('sectInstantOnly', false);
  const [selectedId, setSelectedId] = useChoice('sectId', '');
  // Stays undefined or null until the directory is loaded, so that the list can tell "not there
  // yet" from "nothing found".
  const sects = directory && filterSects(directory, search, instantOnly);
  // If the search hides the selected sect, the first match takes its place in the pane. selectedId
  // is left alone, so with A, B and C listed and B selected, a search that hides B shows A, and
  // clearing it brings B back. With no match there is no selection.
  const selected = sects?.find(({ sectId }) => sectId === selectedId) ?? sects?.[0];
  const label = say('搜索宗门、宗主或仙域', 'Search sects');
  // The split layout is used only with a selection, so an empty list gets the full width. The
  // error is passed on only while there are no sects to show.
  return (
    <>
      <div className={layout.line}>
        <TextField
          label={label}
          hideLabel
          glyph="search"
          placeholder={label}
          className={layout.grow}
          value={search}
          onChange={setSearch}
        />
        <Checkbox checked={instantOnly} onChange={setInstantOnly}>
          {say('仅看免审批', 'Instant join only')}
        </Checkbox>
      </div>
      <div className={classNames(layout.fill, selected && styles.split)}>
        <List
          items={sects}
          error={sects ? null : error}
          onRetry={reloadSectData}
          keyOf={({ sectId }) => sectId}
          empty={<NoSects />}
        >
          {(sect) => (
            <SectDirectoryRow
              sect={sect}
              selected={sect === selected}
              onSelect={() => setSelectedId(sect.sectId)}
            />
          )}
        </List>
        {selected && <JoinPane sect={selected} />}
      </div>
    </>
  );
}

function SectDirectoryRow({
  sect,
  selected,
  onSelect,
}: {
  sect: SectSummary;
  selected: boolean;
  onSelect: () => void;
}) {
  const { say } = useI18n();
  // The selector yields a plain boolean, so a row renders again for this only when its own answer
  // changes, not with every update of the status. Without a status it is false.
  const isMine = useSects(({ status }) => status?.sectId === sect.sectId);
  // Tells in advance how a request will be met: admission at once or a wait for approval.
  const admission = sect.autoApprove ? say('免审批直入', 'Instant Join') : say('需宗主审批', 'Approval');
  // selected was decided by the directory, so the row that is marked and the sect in the join pane
  // are the same object.
  return (
    <Card selected={selected} className={layout.line} onClick={onSelect}>
      <Crest crestId={sect.crestId} size={40} />
      <span className={layout.grow}>
        <span className={layout.wrap}>
          <b>{sect.nameZh}</b>
          <Badge tone="gold">{`Lv.${sect.level}`}</Badge>
          {isMine && <Badge tone="jade">{say('本宗', 'Mine')}</Badge>}
        </span>
        <span
          className={text.faint}
        >{`${sectText(sect.regionTag)} · ${say('宗主', 'Leader')} ${sect.leaderName} · ${admission}`}</span>
      </span>
      <span className={styles.count}>
        {`${sect.memberCount}/${sect.maxMembers}`}
        <span className={text.faint}>{say(`活跃 ${sect.weeklyActivity}`, `Act ${sect.weeklyActivity}`)}</span>
      </span>
    </Card>
  );
}

function JoinPane({ sect }: { sect: SectSummary }) {
  const { say } = useI18n();
  // A player who has a sect can still read about others, but can't apply until leaving it.
  const hasSect = useSects(({ status }) => Boolean(status?.sectId));
  // The draft has one key for all sects, so it stays when another sect is selected, and the player
  // needn't type it again.
  const [message, setMessage] = useChoice('joinMessage', '');
  const label = say('拜山帖（选填）', 'Message (optional)');
  // The message is cleared by the callback, so after a failure it is still there. The button's
  // label follows autoApprove from the list, but what happens follows the status in the server's
  // answer.
  return (
    <Panel inset className={styles.pane}>
      <Crest crestId={sect.crestId} size={88} className={layout.roomy} />
      <h3 className={classNames(text.lettering, layout.title)}>{sect.nameZh}</h3>
      <p className={classNames(text.soft, layout.grow)}>{sectText(sect.mottoZh)}</p>
      <p className={text.faint}>{say(`需账号等级 Lv.${sect.minLevel}`, `From level ${sect.minLevel}`)}</p>
      <TextField
        label={label}
        hideLabel
        placeholder={label}
        maxLength={SECT_TEXT_LIMITS.message}
        value={message}
        onChange={setMessage}
      />
      <Button
        variant="gold"
        disabled={hasSect}
        onClick={() => applyToJoinSect(sect, message, () => setMessage(''))}
      >
        {sect.autoApprove ? say('加入宗门', 'Join') : say('申请加入', 'Apply')}
      </Button>
    </Panel>
  );
}

export function FormingSects() {
  const { forming, error } = useSects();
  // A failed reload keeps the cards that are there, as the error is passed on only while forming
  // is missing.
  return (
    <List
      items={forming}
      error={forming ? null : error}
      onRetry={reloadSectData}
      keyOf={({ formingId }) => formingId}
      className={classNames(layout.fill, styles.forming)}
      empty={<NoSects />}
    >
      {(sect) => <FormingSectCard sect={sect} />}
    </List>
  );
}

function FormingSectCard({ sect }: { sect: FormingSect }) {
  const { say } = useI18n();
  const hasSect = useSects(({ status }) => Boolean(status?.sectId));
  // Support is found by looking for the player's own role among the supporters, so it is right
  // again as soon as the action puts the new list in the store.
  const isBacked = useLobby((lobby) => sect.supporters.some(({ roleId }) => roleId === lobby.roleId));
  // The badge counts the supporters in the list against the target, so 3 of 5 reads "3/5". The
  // button makes the same call in both states, and isBacked changes only its label and colour.
  // Members of a sect can't use it.
  return (
    <Panel inset className={layout.stack}>
      <div className={layout.line}>
        <Crest crestId={sect.crestId} size={44} />
        <div className={layout.grow}>
          <b>{sect.nameZh}</b>
          <p
            className={text.faint}
          >{`${sectText(sect.regionTag)} · ${say('发起人', 'Founder')} ${sect.founderName} · ${say(`剩余 ${sect.hoursLeft}h`, `${sect.hoursLeft}h left`)}`}</p>
        </div>
        <Badge tone="gold">{`${sect.supporters.length}/${sect.targetCount}`}</Badge>
      </div>
      <p className={text.soft}>{sectText(sect.mottoZh)}</p>
      <div className={layout.line}>
        <p className={classNames(text.faint, layout.grow)}>
          {say('满 5 人响应立即晋升正式宗门', '5 supporters auto-founds sect')}
        </p>
        <Button
          size="small"
          variant={isBacked ? 'azure' : 'gold'}
          disabled={hasSect}
          onClick={() => toggleFormingSupport(sect.formingId)}
        >
          {isBacked ? say('取消响应', 'Withdraw') : say('响应共建', 'Support')}
        </Button>
      </div>
    </Panel>
  );
}

export function SectRanking() {
  const { say } = useI18n();
  // The ranking needs only the directory. The status serves to highlight the player's own sect, so
  // the list appears without it.
  const { directory, status, error } = useSects();
  // The place is the position in the ranked list, not a figure from the server. index starts at 0,
  // so below 3 means that places 1 to 3 are gold, and the fourth row, with index 3, is plain.
  return (
    <List
      items={directory && rankSects(directory)}
      error={directory ? null : error}
      onRetry={reloadSectData}
      keyOf={({ sectId }) => sectId}
      className={layout.fill}
      empty={<NoSects />}
    >
      {(sect, index) => (
        <Row
          highlighted={sect.sectId === status?.sectId}
          picture={
            <>
              <b
                className={classNames(text.lettering, styles.place)}
                data-tone={index < 3 ? 'gold' : 'plain'}
              >
                {index + 1}
              </b>
              <Crest crestId={sect.crestId} size={40} />
            </>
          }
          title={sect.nameZh}
          detail={`${say('宗主', 'Leader')} ${sect.leaderName} · ${sect.memberCount}/${sect.maxMembers}`}
        >
          <span className={text.soft}>
            {say(
              `贡献 ${formatNumber(sect.contribution)} · 活跃 ${formatNumber(sect.weeklyActivity)}`,
              `Total ${formatNumber(sect.contribution)} · Activity ${formatNumber(sect.weeklyActivity)}`,
            )}
          </span>
          <Badge tone="gold">{`Lv.${sect.level}`}</Badge>
        </Row>
      )}
    </List>
  );
}

/**
 * Shared by the three lists, so it also appears when a search in the directory finds nothing. The
 * button leads to the founding form instead of leaving the player at a dead end.
 */
function NoSects() {
  const { say } = useI18n();
  return (
    <Empty glyph="flag" title={say('此处尚无宗门', 'No sects here yet')}>
      <Button size="small" onClick={() => showSectTab('create')}>
        {say('去开宗立派', 'Start one')}
      </Button>
    </Empty>
  );
}
