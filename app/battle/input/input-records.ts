import type { ClientSettings } from '#app/settings/client-settings';
import type { GameClient } from '#client/game-client/game-client';
import type { KeybindMap } from '#shared/input/keybinds';
import type { FogViewMode } from '#shared/transport/battle-transport';

export interface PcInputOptions {
  engine: GameClient;
  /** The canvas of the battle, which receives presses and wheel events. */
  element: HTMLElement;
  settings: ClientSettings;
  keybinds: KeybindMap;
  localSpells?: readonly string[];
  /** Set for spectators, who cannot give orders. */
  isSpectate?: boolean;
  callbacks?: PcInputCallbacks;
  /** Whether the battle is rotated clockwise by 90 degrees for a screen in portrait format. */
  isVirtualLandscapeActive?: () => boolean;
}

/** Callbacks for the desktop HUD. */
export interface PcInputCallbacks {
  onAttackMoveChange?(armed: boolean): void;
  onCameraLockChange?(locked: boolean): void;
  onChampionsOnlyChange?(on: boolean): void;
  /** Returns whether something was closed. */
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
  /** Where the button was pressed, in pixels of the view. `world` is the point on the map below it. */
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
  /** The first point of a vector cast. */
  vectorStart?: { x: number; y: number };
  /** Only set while a tactical scope is open. */
  scopeKind?: 'unit' | 'point';
  scopeTitle?: string;
  expiresAtMs?: number;
  durationMs?: number;
  rangeCore?: number;
}

/** State of the screens that affects the input. */
export interface InputUiState {
  chatFocused: boolean;
  shopOpen: boolean;
  skillDetailsOpen: boolean;
  doctrineOpen: boolean;
  /** The menu is open, and nothing above it. */
  menuOpen: boolean;
  modalOpen: boolean;
  isSpectate: boolean;
}
