import type { PrimitiveAtom } from 'jotai';
import type { ReactNode, Ref } from 'react';
import type { MessageType } from '@/ai';
import type { StickerItem } from '@/ai/stickers';
import type { AnalyticsProperties } from '@/core/analytics';
import type { QuotedMessage, UserVoiceAction } from '@/model';
import type { EasterEggConfig } from '../easter-eggs/easterEggs';
import type { TextMessageOptions } from '../session/types';

/**
 * How an attempt to send a message has ended. `false` means that nothing was sent. Any other value
 * means success, including `undefined`.
 */
export type SendOutcome = unknown;

/** The return value of a function that sends a message: a `SendOutcome`, or a promise of one. */
export type SendOutcomeOrPromise = unknown;

/**
 * The functions that send messages. If an optional function is missing, the composer hides the
 * control that would call it.
 */
export interface SendHandlers {
  /**
   * Sends a text. `balance` is the user's balance, or undefined until it is loaded. If nothing was
   * sent, the text stays in the draft.
   */
  handleSubmit: (
    content: string,
    balance: number | undefined,
    type: MessageType,
    options: TextMessageOptions,
  ) => SendOutcomeOrPromise;
  /**
   * Waits for the moderation of a sent text, and resolves to whether the text was approved. `outcome`
   * is what `handleSubmit` has returned for the text.
   */
  waitForApproval?: (outcome: SendOutcome) => Promise<boolean>;
  handleSendSticker?: (sticker: StickerItem, quotedMessage?: QuotedMessage) => void;
  handleSendImage?: (imageUri: string, quotedMessage?: QuotedMessage) => void;
  handleSendRecognition?: (
    action: UserVoiceAction & { quotedMessage?: QuotedMessage },
  ) => SendOutcomeOrPromise;
  /** Requests a reply. Called in the reply mode "wait" when the user has stopped typing. */
  handleGenerate?: () => void;
}

interface ActionMenuProps {
  chatId: string;
  onImageSelected: (uri: string) => void;
}

export interface ChatBarProps extends SendHandlers {
  chatId: string;
  /** The text that the user is writing. If absent, the text is lost when the composer unmounts. */
  draft?: PrimitiveAtom<string>;
  /**
   * Scrolls to the end of the chat. Called when the user starts typing, and after a message with a
   * quote was sent.
   */
  onFocus: () => void;
  /** Called when the text field loses the focus, unless a panel opens. */
  onBlur?: () => void;
  /** Called when a panel opens. If absent, `onFocus` is called instead. */
  onPanelOpen?: () => void;
  blockedByUser?: boolean;
  /**
   * Whether the server does not allow chatting with the role, for example because the role has
   * failed its review.
   */
  chatBlocked?: boolean;
  /** The reason why the user cannot write, which is shown above the text field. */
  blockedStatusText?: string | null;
  /** The message that the user's next message quotes. */
  quotedMessage?: QuotedMessage | null;
  onClearQuote?: () => void;
  /**
   * Called when the user sends the greeting of a current festival. The screen then shows an
   * animation.
   */
  onEasterEggTrigger?: (config: EasterEggConfig) => void;
  /**
   * Renders the action menu. If absent, the composer shows its own menu, which only fits chats with
   * one role.
   */
  renderActionMenu?: (props: ActionMenuProps) => ReactNode;
  /** Properties that are added to all analytics events of the composer. */
  trackContext?: AnalyticsProperties;
  /** Called when the user types an "@" at the end of the text. */
  onMentionTrigger?: () => void;
  /** The names that the user can mention with "@". */
  mentions?: readonly string[];
  ref?: Ref<ChatBarHandle>;
}

/** Functions that a screen calls to control its composer. */
export interface ChatBarHandle {
  closeStickerPicker: () => void;
  closeImageMenu: () => void;
  focusInput: () => void;
  /** Inserts a text at the cursor. */
  insertText: (text: string) => void;
}
