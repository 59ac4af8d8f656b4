/*
 * Shows what opens above a sheet: windows, dialogs, a toast, a tooltip and the lane picker, with
 * the backdrops beside them. Layers keeps one value that says which window or dialog is open, and
 * passes each of them a callback that clears it. Store is the sample window and keeps its own tab
 * and purchase question. Lanes is a separate sheet that plays the part of the lane picker's owner,
 * holding the lane, the chat and whether the picker is visible.
 */
import { useState } from 'react';
import type { SeatRole } from '#core/model/systems';
import { LANE_ROLE_IDS } from '#shared/lanes/lane-roles';
import { Button } from '#ui/controls/button.tsx';
import { Tabs } from '#ui/controls/tabs.tsx';
import { Icon } from '#ui/icons/icons.tsx';
import { LanePicker } from '#ui/lanes/lane-picker.tsx';
import { useI18n } from '#ui/language/use-i18n';
import { ConfirmDialog } from '#ui/layers/confirm-dialog.tsx';
import { Layer } from '#ui/layers/layer.tsx';
import { lazyWindow } from '#ui/layers/lazy-window.tsx';
import { showToast } from '#ui/layers/toast-store';
import { Tooltip } from '#ui/layers/tooltip.tsx';
import { Window } from '#ui/layers/window.tsx';
import { Backdrop } from '#ui/surfaces/backdrop.tsx';
import { Heading, Panel } from '#ui/surfaces/panel.tsx';
import { classNames } from '#ui/theme/class-names';
import styles from './kit.module.css';
import { Wares } from './lists.tsx';

/**
 * Store is a function declaration and therefore hoisted, so it can be named here above its
 * definition. The async function hands over a component that is already loaded, in the promise
 * that lazyWindow takes.
 */
const LazyStore = lazyWindow(async () => Store);
/**
 * The rejection is created inside the function, so it arises when the loader is called and not
 * while this module is being evaluated.
 */
const Broken = lazyWindow(() => Promise.reject(new Error('This window never arrives.')));

export function Layers() {
  const { say } = useI18n();
  // One value instead of four flags: at most one of the four can be open, and undefined means
  // none.
  const [open, setOpen] = useState<'store' | 'broken' | 'question' | 'news'>();
  const close = () => setOpen(undefined);
  // Each window is mounted while its name is in open, so it starts with fresh state whenever it is
  // opened again. The question's onConfirm returns a promise that never settles, which holds the
  // dialog in its waiting state; onCancel is what leads to close there.
  return (
    <>
      <Panel className={classNames(styles.wide, styles.flow)}>
        <Button onClick={() => setOpen('store')}>Window</Button>
        <Button onClick={() => setOpen('broken')}>Broken</Button>
        <Button onClick={() => setOpen('question')}>Question</Button>
        <Button onClick={() => setOpen('news')}>News</Button>
        <Button onClick={() => showToast(say('已获得 灵石 × 200', 'Received 200 spirit stones'))}>
          Toast
        </Button>
        <Tooltip content={say('向目标方向闪现一小段距离。', 'Blinks a short way towards the aim.')}>
          <Button>Tooltip</Button>
        </Tooltip>
      </Panel>
      <div className={classNames(styles.wide, styles.flow)}>
        {(['dawn', 'ember', 'void'] as const).map((mood) => (
          <div key={mood} className={styles.mood}>
            <Backdrop mood={mood} />
          </div>
        ))}
      </div>
      {open === 'store' && <LazyStore onClose={close} />}
      {open === 'broken' && <Broken onClose={close} />}
      {open === 'question' && (
        <ConfirmDialog title="Unanswered" onConfirm={() => new Promise(() => {})} onCancel={close}>
          {say('服务器没有回应。', 'The server never answers.')}
        </ConfirmDialog>
      )}
      {open === 'news' && (
        <ConfirmDialog title="Unasked" unasked onConfirm={close} onCancel={close}>
          {say('战斗中弹出。', 'Appears in the middle of a fight.')}
        </ConfirmDialog>
      )}
    </>
  );
}

/**
 * Confirming the purchase calls the onClose of the whole window, so the dialog disappears together
 * with the Store. Cancelling clears asking and leaves the window open.
 */
function Store({ onClose }: { onClose: () => void }) {
  const { say } = useI18n();
  const [tab, setTab] = useState('store');
  const [asking, setAsking] = useState(false);
  // Each icon name is derived from the option's value, for example "store" gives "menu_store", so
  // a new option also needs a picture of that name in the ui folder. A badge may be a plain mark
  // (true) or a number.
  const options = [
    { value: 'store', label: say('珍宝', 'Wares') },
    { value: 'heroes', label: say('英雄', 'Heroes') },
    { value: 'skins', label: say('仙衣', 'Skins'), badge: true },
    { value: 'rewards', label: say('福利', 'Gifts'), badge: 3 },
    { value: 'events', label: say('庆典', 'Events'), disabled: true },
  ].map((option) => ({ ...option, icon: <Icon folder="ui" name={`menu_${option.value}`} size={22} /> }));
  // The chosen tab is shown in the rail, while the body holds the same wares for each tab.
  return (
    <Window
      title={say('万宝楼', 'Treasure Hall')}
      subtitle={say('每日五时上新', 'New wares at five')}
      size="large"
      onClose={onClose}
      tools={
        <>
          <Icon folder="ui" name="currency_spirit_stone" size={24} />
          12,800
        </>
      }
      rail={<Tabs rail label="Shelves" options={options} value={tab} onChange={setTab} />}
      footer={
        <Button variant="gold" onClick={() => setAsking(true)}>
          {say('购买', 'Buy')}
        </Button>
      }
    >
      <Heading>{say('今日推荐', 'Today')}</Heading>
      <Wares />
      {asking && (
        <ConfirmDialog
          title={say('确认购买', 'Buy this?')}
          onConfirm={onClose}
          onCancel={() => setAsking(false)}
        >
          {say('花费 688 灵石购买「英雄自选」？', 'Spend 688 spirit stones on the hero pack?')}
        </ConfirmDialog>
      )}
    </Window>
  );
}

export function Lanes() {
  const [myLane, setMyLane] = useState<SeatRole>('mid');
  // Sending a message replaces this array with a longer copy instead of pushing to it, because
  // React compares references to notice a change of state.
  const [lines, setLines] = useState([{ fromName: '青莲', text: '一级保护野区视野' }]);
  const [shown, setShown] = useState(true);
  // The index serves as the seat and picks the lane from LANE_ROLE_IDS. Seat 2, "lyra", is the
  // player. These lanes are fixed samples: choosing a lane changes myLane but not the list.
  const allies = ['libai', 'orik', 'lyra', 'kazar', 'agis'].map((id, seat) => ({
    id,
    name: `天庭神将 ${seat}`,
    avatarHeroId: id,
    lane: LANE_ROLE_IDS[seat],
    isMe: seat === 2,
  }));
  // Both actions set shown to false, and the component then renders nothing. Nothing here sets it
  // back, so the picker returns when the sheet is mounted anew, for example by changing tabs. The
  // remaining time is a constant 12 and does not count down here.
  return (
    shown && (
      <Layer>
        <LanePicker
          {...{ myLane, allies }}
          mySide="blue"
          modeLabel="问道排位 · 分路分配"
          remSec={12}
          chatLines={lines}
          onSendChat={(text) => setLines([...lines, { fromName: '我', text }])}
          onSelectLane={setMyLane}
          onConfirmProceed={() => setShown(false)}
          confirmLabel="确认分路 · 进入选将"
          onSecondaryAction={() => setShown(false)}
          secondaryLabel="进入禁用环节 (BP)"
        />
      </Layer>
    )
  );
}
