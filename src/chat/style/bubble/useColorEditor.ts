import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showAlert } from '@/platform/alert';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';
import type { useChatStyle } from '../useChatStyle';
import { useStyleSave } from '../useStyleSave';
import { createCustomColorsChange } from './bubbleStyleChanges';
import type { BubbleEditorChat } from './bubbleTracking';
import {
  addDefaultColors,
  hasCustomColors,
  isSameCustomBubbleStyle,
  type BubbleColorField,
} from './customColors';

interface ColorEditorInput {
  chat: BubbleEditorChat;
  /** Id of the conversation. Undefined if the server does not know the chat yet. */
  cid?: string;
  chatStyle: ReturnType<typeof useChatStyle>;
}

/** Holds the user's changes to the custom colours of a chat until they are saved or discarded. */
export function useColorEditor({ chat, cid, chatStyle }: ColorEditorInput) {
  const { t } = useTranslation();
  const { resolvedStyle, isLoading, details, readAgain } = chatStyle;
  const savedColors = resolvedStyle.customBubbleStyle ?? {};
  const styleSave = useStyleSave(cid);
  /**
   * The custom colours after the user has changed them. Undefined if the user has changed nothing.
   */
  const [edits, setEdits] = useState<CustomBubbleStyle>();
  /**
   * The user's changed colours, or else the saved colours. Colours that the user has never chosen
   * are missing.
   */
  const chosen = edits ?? savedColors;
  // Removing all custom colours also counts as a change, even if the editor then shows the same
  // colours: the bubbles in the chat get the app's colours, which can differ from the editor's
  // defaults.
  const hasChanges =
    !isSameCustomBubbleStyle(chosen, savedColors) ||
    (hasCustomColors(savedColors) && !hasCustomColors(chosen));
  // If the chat uses a theme, allow saving even unchanged colours, because they replace the theme.
  const isWorthSaving = hasChanges || resolvedStyle.bubbleTheme !== undefined;

  const getLoadState = () => {
    // A chat without a conversation on the server has no saved colours to wait for.
    if (!cid || details) return 'ready';
    return isLoading ? 'loading' : 'failed';
  };

  const edit = (colors: CustomBubbleStyle) => {
    setEdits(colors);
    // If an earlier change is still being saved, keep the screen open afterwards, because the new
    // colours are not saved yet.
    styleSave.keepScreenOpen();
  };

  /**
   * Saves the colours, and then calls `onSaved`. Does not call `onSaved` if the save fails, or if
   * the user has left the screen or changed the colours again.
   */
  const save = (onSaved: () => void): void =>
    void styleSave.save(createCustomColorsChange(chat, chosen), onSaved);

  return {
    /**
     * `ready` when the saved colours are loaded. Hide the editor until then. Otherwise the user
     * could overwrite the saved colours with the default colours.
     */
    loadState: getLoadState(),
    loadAgain: readAgain,
    /** All six colours, with the default for each missing colour. */
    colors: addDefaultColors(chosen),
    hasChanges,
    setColor: (field: BubbleColorField, color: string) => edit({ ...chosen, [field]: color }),
    resetColors: () => edit({}),
    isSaving: styleSave.isSaving,
    canSave: details !== undefined && !isLoading && isWorthSaving && !styleSave.isSaving,
    save,
    /**
     * Asks the user whether to save or discard the changes, and then calls `next`. Does not call
     * `next` if the user cancels or the save fails.
     */
    askToSave(next: () => void): void {
      const discard = () => {
        setEdits(undefined);
        next();
      };
      showAlert(t('未保存的修改'), t('您有未保存的修改，是否保存？'), [
        { text: t('保存'), onPress: () => save(next) },
        { text: t('放弃修改'), style: 'destructive', onPress: discard },
        { text: t('取消'), style: 'cancel' },
      ]);
    },
  };
}

export type ColorEditor = ReturnType<typeof useColorEditor>;
