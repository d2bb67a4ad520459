import type { PrimitiveAtom } from 'jotai';
import type { ReactNode, Ref } from 'react';
import type { MessageType } from '@/ai';
import type { StickerItem } from '@/ai/stickers';
import type { AnalyticsProperties } from '@/core/analytics';
import type { QuotedMessage, UserVoiceMessageContent } from '@/model';
import type { EasterEggConfig } from '../easter-eggs/easterEggs';
import type { TextMessageOptions } from '../session/types';

/** The id of the sent message, or `false` if the chat has refused the message. */
export type SubmitResult = string | false;

/**
 * The functions that send messages. If an optional function is missing, the composer hides the
 * control that would call it.
 */
export interface SendMessageFunctions {
  /**
   * Sends a text. `balance` is the user's balance, or undefined until it is loaded. If the chat
   * refuses the text, the text stays in the draft.
   */
  handleSubmit: (
    content: string,
    balance: number | undefined,
    type: MessageType,
    options: TextMessageOptions,
  ) => SubmitResult | Promise<SubmitResult>;
  /** Waits for the moderation of a sent text, and resolves to whether the text was approved. */
  waitForApproval?: (messageId: string) => Promise<boolean>;
  handleSendSticker?: (sticker: StickerItem, quotedMessage?: QuotedMessage) => void;
  handleSendImage?: (imageUri: string, quotedMessage?: QuotedMessage) => void;
  /** Sends a recording. Resolves to false if nothing was sent. */
  handleSendRecognition?: (
    action: UserVoiceMessageContent & { quotedMessage?: QuotedMessage },
  ) => Promise<boolean>;
  /** Requests a reply. Called in the reply mode "wait" when the user has stopped typing. */
  handleGenerate?: () => void;
}

interface ActionMenuProps {
  chatId: string;
  onImageSelected: (uri: string) => void;
}

export interface ChatBarProps extends SendMessageFunctions {
  chatId: string;
  /**
   * Stores the text in the composer, so that it is still there when the user opens the chat again.
   */
  draft?: PrimitiveAtom<string>;
  /**
   * Scrolls to the end of the chat. Called when the text field gets the focus, and whenever the
   * composer needs more space, for example for a quote.
   */
  onFocus: () => void;
  /**
   * Called when the text field loses the focus. Not called if a panel, such as the sticker picker,
   * replaces the keyboard.
   */
  onBlur?: () => void;
  /** Called when a panel opens, such as the sticker picker. Defaults to `onFocus`. */
  onPanelOpen?: () => void;
  blockedByUser?: boolean;
  /**
   * Whether the server does not allow chatting with the role, for example because the role has
   * failed its review.
   */
  chatBlocked?: boolean;
  /** The reason why the user cannot write, which is shown above the text field. */
  blockedStatusText?: string | null;
  /** The message that the user has chosen to quote in the next message. */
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
  /** Inserts a mention, such as "@Anna ", in place of the "@" that the user has typed. */
  insertText: (text: string) => void;
}
