import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showAlert } from '@/platform/alert';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';
import type { useChatStyle } from '../useChatStyle';
import { useSaveChatStyle } from '../useSaveChatStyle';
import { buildCustomBubbleStyle } from './bubbleStyleChanges';
import type { ChatIds } from './bubbleTracking';
import { addDefaultColors, hasColorChanges, type BubbleColorField } from './customColors';

interface ColorEditorInput {
  chat: ChatIds;
  /** Id of the conversation. Undefined if the server does not know the chat yet. */
  cid?: string;
  chatStyle: ReturnType<typeof useChatStyle>;
}

/**
 * What is known about the style that the server has stored for the chat:
 * - `noConversation`: the server does not know the chat yet, so there is no style.
 * - `loading` and `failed`: nothing is known. Hide the editor, because otherwise the user could
 *   overwrite the saved colours with the default colours.
 * - `themeLoading`: the saved colours are known, but not the theme from the shop.
 * - `loaded`: everything is known. Only then, the user can save.
 */
type StyleLoadingState = 'noConversation' | 'loading' | 'failed' | 'themeLoading' | 'loaded';

function getStyleLoadingState({ cid, chatStyle }: ColorEditorInput): StyleLoadingState {
  const { details, isLoading } = chatStyle;
  if (details) return isLoading ? 'themeLoading' : 'loaded';
  if (!cid) return 'noConversation';
  return isLoading ? 'loading' : 'failed';
}

/** Holds the user's changes to the custom colours of a chat until they are saved or discarded. */
export function useColorEditor(input: ColorEditorInput) {
  const { chat, cid, chatStyle } = input;
  const { t } = useTranslation();
  const { resolvedStyle, readAgain } = chatStyle;
  const styleLoadingState = getStyleLoadingState(input);
  const savedColors = resolvedStyle.customBubbleStyle ?? {};
  const styleSaver = useSaveChatStyle(cid);
  /**
   * The custom colours after the user has changed them on this screen. Undefined before the first
   * change.
   */
  const [editedColors, setEditedColors] = useState<CustomBubbleStyle>();
  /**
   * Only the colours that the user has chosen. All other parts of the bubbles have default colours.
   */
  const chosenColors = editedColors ?? savedColors;
  const hasChanges = hasColorChanges(chosenColors, savedColors);
  // If the chat uses a theme, allow saving even unchanged colours, because they replace the theme.
  const isWorthSaving = hasChanges || resolvedStyle.bubbleTheme !== undefined;

  const edit = (colors: CustomBubbleStyle) => {
    setEditedColors(colors);
    // The new colours are not saved yet. If an earlier save is still running, its success must not
    // close the screen.
    styleSaver.keepScreenOpen();
  };

  /**
   * Saves the colours, and then calls `onSaved`. Does not call `onSaved` if the save fails, or if
   * the user has left the screen or changed the colours again.
   */
  const save = (onSaved: () => void): void =>
    void styleSaver.save(buildCustomBubbleStyle(chat, chosenColors), onSaved);

  return {
    savedStyleState: styleLoadingState,
    loadAgain: readAgain,
    /** All six colours, with the default for each missing colour. */
    colors: addDefaultColors(chosenColors),
    hasChanges,
    setColor: (field: BubbleColorField, color: string) => edit({ ...chosenColors, [field]: color }),
    resetColors: () => edit({}),
    isSaving: styleSaver.isSaving,
    canSave: styleLoadingState === 'loaded' && isWorthSaving && !styleSaver.isSaving,
    save,
    /**
     * Asks the user whether to save or discard the changes, and then calls `next`. Does not call
     * `next` if the user cancels or the save fails.
     */
    askToSave(next: () => void): void {
      const discard = () => {
        setEditedColors(undefined);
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
