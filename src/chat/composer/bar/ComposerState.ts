import type { PrimitiveAtom } from 'jotai';
import type { StickerItem } from '@/ai/stickers';
import type { QuotedMessage, UserVoiceMessageContent } from '@/model';
import type { ActionMenuItem } from '../actions/actionTiles';
import type { DraftFieldProps } from '../field/DraftField';
import type { ComposerPanelControls } from '../panels/useComposerPanelControls';
import type { ChatBarProps } from '../types';
import type { VoiceWarningInfo } from '../voice';

/** The state and callbacks that both layouts of the composer use. */
export interface ComposerState {
  chatId: string;
  /** The text that the user is writing. */
  draft: PrimitiveAtom<string>;
  textFieldProps: DraftFieldProps;
  /** Inserts a pair of parentheses. Users describe actions in parentheses, such as "(smiles)". */
  addParentheses: () => void;
  send: () => void;

  /** Whether the user may not write to the role. If true, all controls are disabled. */
  isBlocked: boolean;
  /** The reason why the user may not write, which is shown above the controls. */
  blockedStatusText?: string | null;
  /** The message that the user has chosen to quote in the next message. */
  quotedMessage?: QuotedMessage;
  onClearQuote?: () => void;

  /** Whether the button for voice messages replaces the text field. */
  isVoice: boolean;
  /** Switches between text and voice. Missing if the chat accepts no voice messages. */
  switchInputMode?: () => void;
  sendVoice: (action: UserVoiceMessageContent) => Promise<void>;
  /** The hint above the composer while the user is recording. */
  voiceHint: VoiceWarningInfo | null;
  setVoiceHint: (hint: VoiceWarningInfo | null) => void;

  panels: ComposerPanelControls;
  /** Opens or closes the sticker panel. Missing if the chat accepts no stickers. */
  toggleStickers?: () => void;
  sendSticker: (sticker: StickerItem) => void;
  /** Opens or closes the action menu. Missing if the menu would be empty. */
  toggleActions?: () => void;
  /** The entries of the action menu, unless `renderActionMenu` replaces the menu. */
  actionMenuItems: readonly ActionMenuItem[];
  renderActionMenu?: ChatBarProps['renderActionMenu'];
  /** Whether the button of the action menu shows the red dot of a new feature. */
  hasActionDot: boolean;
  sendImage: (uri: string) => void;

  /** The padding below the composer, down to the edge of the screen. */
  bottomPadding: number;
  /** Whether the pill with the current AI model is shown above the composer. */
  hasAiModelButton: boolean;
}
