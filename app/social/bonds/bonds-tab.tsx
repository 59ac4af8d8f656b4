/*
 * Shows the player's bonds: proposals to answer, a card for each bond type with its current
 * partners, a form for a new proposal, the proposals still waiting, and the ladder of intimacy
 * levels. Bonds come from the friends model, while the form picks its candidates from the friends
 * in the account model. Clicks go to the bond actions, which hand the friends reload to perform,
 * so the tab keeps no copy of the bonds. Only the form has state of its own, the two selected ids.
 */
import { type CSSProperties, type ReactNode, useState } from 'react';
import { useAccount } from '#app/account/account-model';
import { apiClient } from '#app/account/api-client';
import layout from '#app/shell/window-layout.module.css';
import type { Bond } from '#shared/account-api/friends';
import { INTIMACY_LEVELS } from '#shared/social/intimacy-levels';
import {
  RELATION_TYPE_BY_ID,
  RELATION_TYPES,
  type RelationType,
  type RelationTypeId,
} from '#shared/social/relation-types';
import { translate } from '#shared/text/translate';
import { Button, IconButton } from '#ui/controls/button.tsx';
import { Select } from '#ui/controls/fields.tsx';
import { onFirstClick } from '#ui/controls/steady-press';
import { HeroAvatar } from '#ui/icons/hero-avatar.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { Picture } from '#ui/pictures/picture.tsx';
import { Row } from '#ui/surfaces/list.tsx';
import { Heading } from '#ui/surfaces/panel.tsx';
import text from '#ui/theme/text.module.css';
import { inspectPlayer, useFriends } from '../friends/friends-model';
import { MissingLists } from '../friends/friends-tab.tsx';
import { answerProposal, eligibleFriends, proposeBond, unbind } from './bond-actions';
import styles from './bonds.module.css';

/**
 * CSSProperties has no custom properties such as --tone, so the object needs the cast to be
 * accepted as a style.
 */
const coloured = (color: string) => ({ '--tone': color }) as CSSProperties;

export function BondsTab() {
  const { say } = useI18n();
  const { active, incoming, outgoing } = useFriends((friends) => friends.bonds);
  // When signed out, the lists are never loaded and waiting for them would not end, so the tab is
  // then shown with whatever bonds the model holds, at first none. The hook stands before the &&
  // so that it runs on every render.
  const isMissing = useFriends(({ lists }) => !lists) && apiClient.loggedIn;
  if (isMissing) return <MissingLists />;
  return (
    <div className={layout.scroll}>
      {incoming.map((bond) => (
        <Proposal key={bond.peerRoleId} bond={bond} detail={say('邀你缔结仙缘', 'Asks to form a bond')}>
          <Button
            size="small"
            variant="jade"
            onClick={onFirstClick(() => answerProposal(bond.peerRoleId, true))}
          >
            {say('同意', 'Accept')}
          </Button>
          <Button size="small" onClick={onFirstClick(() => answerProposal(bond.peerRoleId, false))}>
            {say('婉拒', 'Decline')}
          </Button>
        </Proposal>
      ))}
      <div className={styles.cards}>
        {RELATION_TYPES.map((type) => (
          <BondCard
            key={type.id}
            type={type}
            partners={active.filter(({ relationType }) => relationType === type.id)}
          />
        ))}
      </div>
      <ProposalForm />
      {outgoing.map((bond) => (
        <Proposal key={bond.peerRoleId} bond={bond} detail={say('静候对方回应', 'Awaiting an answer')} />
      ))}
      <Heading>{say('仙缘境界', 'Intimacy levels')}</Heading>
      <ol className={styles.ladder}>
        {INTIMACY_LEVELS.map(({ level, minPoints, nameZh, nameEn, perkZh, color }) => (
          <li key={level} style={coloured(color)}>
            <b>{`Lv.${level} ${say(nameZh, nameEn)} · ${minPoints}`}</b>
            <p className={layout.note}>{translate(perkZh)}</p>
          </li>
        ))}
      </ol>
    </div>
  );
}

/**
 * Shows one bond type with the partners already filtered for it. With one partner and maxSlots 3
 * it reads "1 / 3"; the open-slot text appears only at zero partners, not whenever a slot is left.
 * The card doesn't enforce maxSlots.
 */
function BondCard({ type, partners }: { type: RelationType; partners: readonly Bond[] }) {
  const { say } = useI18n();
  return (
    <section className={styles.card} style={coloured(type.color)} data-bound={partners.length > 0}>
      <Picture src={type.iconUrl} className={styles.emblem} />
      <b>{say(type.nameZh, type.nameEn)}</b>
      {`${partners.length} / ${type.maxSlots}`}
      <p className={layout.note}>{translate(type.descZh)}</p>
      {partners.length === 0 && <p className={styles.open}>{say('虚位以待', 'Open Slot')}</p>}
      {partners.map(({ peerRoleId, name, avatarHeroId }) => (
        <div key={peerRoleId} className={styles.partner}>
          <button type="button" onClick={() => inspectPlayer(peerRoleId)}>
            <HeroAvatar heroId={avatarHeroId} size={20} />
            <span className={text.oneLine}>{name}</span>
          </button>
          <IconButton
            glyph="close"
            label={say('解除契约', 'Unbind')}
            onClick={onFirstClick(() => unbind(peerRoleId))}
          />
        </div>
      ))}
    </section>
  );
}

/**
 * Serves both directions: incoming proposals pass their answer buttons as children, outgoing ones
 * pass none and only show the detail.
 */
function Proposal({ bond, detail, children }: { bond: Bond; detail: string; children?: ReactNode }) {
  const { say } = useI18n();
  // The lookup can miss if the bond has a type that is not in the map; the title is then the
  // player's name alone.
  const type = RELATION_TYPE_BY_ID.get(bond.relationType);
  return (
    <Row
      picture={<HeroAvatar heroId={bond.avatarHeroId} size={38} />}
      title={type ? `${bond.name} · ${say(type.nameZh, type.nameEn)}` : bond.name}
      detail={detail}
    >
      {children}
    </Row>
  );
}

/**
 * Offers the friends who qualify for the selected bond type. Both the options and the chosen
 * friend are worked out again on each render, so they follow a change of type or a reload of the
 * friends.
 */
function ProposalForm() {
  const { say } = useI18n();
  // Holds an id rather than the friend, so a reload that replaces the friend objects doesn't leave
  // an outdated one here. The empty string is the value of the placeholder option.
  const [chosenId, setChosenId] = useState('');
  const [typeId, setTypeId] = useState<RelationTypeId>('sworn_sibling');
  // The assertion holds as long as the initial id and the ids in RELATION_TYPES, the only source
  // of the options below, are all keys of the map.
  const type = RELATION_TYPE_BY_ID.get(typeId)!;
  const eligible = eligibleFriends(
    useAccount((account) => account.friends),
    type,
  );
  // The stored id may belong to a friend who no longer qualifies. If a friend with 300 points is
  // chosen and the type changes to one that needs 500, chosen becomes undefined: the select falls
  // back to the placeholder and proposeBond only shows its toast. Going back to the first type
  // brings the friend back, since chosenId was not cleared.
  const chosen = eligible.find(({ roleId }) => roleId === chosenId);
  // The placeholder comes first and states the minimum of the current type. Friends are labelled
  // with the player's own note, or with their name if the note is empty.
  const friends = [
    {
      value: '',
      label: say(`选择道友（仙缘值 ≥ ${type.minIntimacy}）`, `A friend (intimacy ≥ ${type.minIntimacy})`),
    },
    ...eligible.map(({ roleId, name, remark }) => ({ value: roleId, label: remark || name })),
  ];
  const types = RELATION_TYPES.map(({ id, nameZh, nameEn }) => ({ value: id, label: say(nameZh, nameEn) }));
  return (
    <div className={styles.form}>
      <Select
        hideLabel
        label={say('结契道友', 'Bond partner')}
        options={friends}
        value={chosen?.roleId ?? ''}
        onChange={setChosenId}
      />
      <Select
        hideLabel
        label={say('契约', 'Bond type')}
        options={types}
        value={typeId}
        onChange={setTypeId}
      />
      <Button variant="gold" onClick={() => proposeBond(chosen, type, () => setChosenId(''))}>
        {say('发起结契', 'Propose')}
      </Button>
    </div>
  );
}
