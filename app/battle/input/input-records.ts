import type { ClientSettings } from '#app/settings/client-settings';
import type { GameClient } from '#client/game-client/game-client';
import type { KeybindMap } from '#shared/input/keybinds';
import type { FogViewMode } from '#shared/transport/battle-transport';

export interface PcInputOptions {
  engine: GameClient;
  /** The battle canvas: presses and the wheel are taken on it. */
  element: HTMLElement;
  settings: ClientSettings;
  keybinds: KeybindMap;
  localSpells?: readonly string[];
  /** The viewer gives no orders. */
  isSpectate?: boolean;
  callbacks?: PcInputCallbacks;
  /** Whether the page shows the battle turned a quarter clockwise, for a screen held upright. */
  isVirtualLandscapeActive?: () => boolean;
}

/** What the desktop HUD is told. */
export interface PcInputCallbacks {
  onAttackMoveChange?(armed: boolean): void;
  onCameraLockChange?(locked: boolean): void;
  onChampionsOnlyChange?(on: boolean): void;
  /** True when it closed something. */
  onEscapeModal?(): boolean;
  onHudHideToggle?(): void;
  onLocalPing?(pingType: number, x: number, y: number): void;
  onOpenChat?(toAll: boolean): void;
  onPauseToggle?(): void;
  onPingWheelChange?(wheel: PingWheelState | undefined): void;
  onReplayTogglePause?(): void;
  onScoreboardChange?(shown: boolean): void;
  onSelectTarget?(id: number | undefined): void;
  onSpectateCycleDirectorStyle?(): void;
  onSpectateFogView?(view: FogViewMode): void;
  onSpectateJumpBookmark?(step: 1 | -1): void;
  onSpectateSeekDelta?(ms: number): void;
  onSpectateToggleDirector?(): void;
  onSpectateToggleTab?(tab: 'gold' | 'damage' | 'teamfight'): void;
  onToggleMinionDoctrine?(): void;
  onToggleShop?(): void;
  onToggleSkillDetails?(): void;
  onToggleStats?(): void;
}

export interface PingWheelState {
  active: boolean;
  /** Client pixels where the button went down, and the map point under it. */
  originX: number;
  originY: number;
  worldX: number;
  worldY: number;
  selectedPing: number;
}

export interface AimState {
  slot: number;
  mode: 'normal' | 'quickIndicator' | 'sniperScope';
  snappedUnitId?: number;
  /** First point of a vector cast. */
  vectorStart?: { x: number; y: number };
  /** Of a tactical scope. */
  scopeKind?: 'unit' | 'point';
  scopeTitle?: string;
  expiresAtMs?: number;
  durationMs?: number;
  rangeCore?: number;
}

/** What screens say of themselves. */
export interface InputUiState {
  chatFocused: boolean;
  shopOpen: boolean;
  skillDetailsOpen: boolean;
  doctrineOpen: boolean;
  modalOpen: boolean;
  isSpectate: boolean;
}
