import type { PrimitiveAtom } from 'jotai';
import type { ReactNode, Ref } from 'react';
import type { MessageType } from '@/ai';
import type { StickerItem } from '@/ai/stickers';
import type { TrackProperties } from '@/core/analytics';
import type { QuotedMessage, UserVoiceAction } from '@/model';
import type { EasterEggConfig } from '../easter-eggs/easterEggs';
import type { SubmitOptions } from '../session/types';

/** Exactly false, at once or later, says that nothing was sent; any other answer is a success. */
type Answer = unknown;

/** Where the composer hands what the user sends. A handler that is absent hides its control. */
export interface SendHandlers {
  /** The balance is absent while it is not known. Refused words come back into the text field. */
  handleSubmit: (
    content: string,
    balance: number | undefined,
    type: MessageType,
    options: SubmitOptions,
  ) => Answer;
  /** Whether the words of this answer have passed moderation, once that is known. */
  hasPassed?: (answer: Answer) => Promise<boolean>;
  handleSendSticker?: (sticker: StickerItem, quotedMessage?: QuotedMessage) => void;
  handleSendImage?: (imageUri: string, quotedMessage?: QuotedMessage) => void;
  handleSendRecognition?: (action: UserVoiceAction & { quotedMessage?: QuotedMessage }) => Answer;
  /** In the reply mode "wait": the user has stopped writing. */
  handleGenerate?: () => void;
}

interface ActionMenuProps {
  chatId: string;
  onImageSelected: (uri: string) => void;
}

export interface ChatBarProps extends SendHandlers {
  chatId: string;
  /** What the user is writing. Without one the words go with the composer. */
  draft?: PrimitiveAtom<string>;
  /** The user begins to write and wants to see the end of the chat. */
  onFocus: () => void;
  /** The text field has lost the focus, but not to a panel. */
  onBlur?: () => void;
  /** A panel opens. Without one `onFocus` hears of it. */
  onPanelOpen?: () => void;
  blockedByUser?: boolean;
  chatBlocked?: boolean;
  /** Stands above the text field. */
  blockedStatusText?: string | null;
  /** Goes with what is sent next. */
  quotedMessage?: QuotedMessage | null;
  onClearQuote?: () => void;
  /** The user has sent the greeting of a festival that is on. */
  onEasterEggTrigger?: (config: EasterEggConfig) => void;
  /** Takes the place of the action menu of a chat with one role. */
  renderActionMenu?: (props: ActionMenuProps) => ReactNode;
  /** Goes with what analytics hears of the composer. */
  trackContext?: TrackProperties;
  /** The user has typed an "@" at the end of the text. */
  onMentionTrigger?: () => void;
  /** Who can be mentioned. */
  mentions?: readonly string[];
  ref?: Ref<ChatBarHandle>;
}

/** What a screen does with the composer that it shows. */
export interface ChatBarHandle {
  closeStickerPicker: () => void;
  closeImageMenu: () => void;
  focusInput: () => void;
  /** Writes at the cursor. */
  insertText: (text: string) => void;
}
