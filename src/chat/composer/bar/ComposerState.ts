import type { PrimitiveAtom } from 'jotai';
import type { StickerItem } from '@/ai/stickers';
import type { QuotedMessage, UserVoiceMessageContent } from '@/model';
import type { ActionMenuItem } from '../actions/actionTiles';
import type { ComposerDraftFieldProps } from '../field/ComposerDraftField';
import type { ComposerPanelControls } from '../panels/useComposerPanelControls';
import type { ChatBarProps } from '../types';
import type { VoiceWarningInfo } from '../voice';

interface VoiceControls {
  /** Whether the button for voice messages replaces the text field. */
  isActive: boolean;
  /** Switches between text and voice. */
  toggle: () => void;
  send: (recording: UserVoiceMessageContent) => void;
  /** The hint above the composer while the user is recording. */
  hint: VoiceWarningInfo | null;
  setHint: (hint: VoiceWarningInfo | null) => void;
}

interface StickerControls {
  togglePanel: () => void;
  send: (sticker: StickerItem) => void;
}

export interface ActionMenuControls {
  togglePanel: () => void;
  chatId: string;
  /** The entries of the menu, unless `renderMenu` replaces the menu. */
  items: readonly ActionMenuItem[];
  renderMenu?: ChatBarProps['renderActionMenu'];
  /** Whether the button of the menu shows the red dot of a new feature. */
  hasRedDot: boolean;
  sendImage: (uri: string) => void;
}

/** The state and callbacks that both layouts of the composer use. */
export interface ComposerState {
  /** Holds the text that the user is writing. */
  draftAtom: PrimitiveAtom<string>;
  textFieldProps: ComposerDraftFieldProps;
  /** Inserts a pair of parentheses. Users describe actions in parentheses, such as "(smiles)". */
  addParentheses: () => void;
  sendDraft: () => void;

  /** Whether the user may not write to the role. If true, all controls are disabled. */
  isBlocked: boolean;
  /** The reason why the user may not write, which is shown above the controls. */
  blockedStatusText?: string | null;
  /** The message that the user has chosen to quote in the next message. */
  quotedMessage?: QuotedMessage;
  onClearQuote?: () => void;

  /** Undefined if the chat accepts no voice messages. */
  voice?: VoiceControls;
  /** Undefined if the chat accepts no stickers. */
  stickers?: StickerControls;
  /** Undefined if the action menu would be empty. */
  actionMenu?: ActionMenuControls;
  /** The panel that shows the stickers or the action menu. */
  panels: ComposerPanelControls;

  /** The padding below the composer, down to the edge of the screen. */
  bottomPadding: number;
  /** Whether the pill with the current AI model is shown above the composer. */
  hasAiModelButton: boolean;
}
