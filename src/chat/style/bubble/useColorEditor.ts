import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showAlert } from '@/platform/alert';
import { toast } from '@/platform/toast';
import type { CustomBubbleStyle } from '../../message/style/chatStyle';
import type { useChatStyle } from '../useChatStyle';
import { useSaveChatStyle } from '../useSaveChatStyle';
import { buildCustomBubbleStyleChange } from './bubbleStyleChanges';
import type { ChatBeingStyled } from './bubbleTracking';
import { addDefaultColors, hasColorChanges, type BubbleColorField } from './customColors';

interface ColorEditorInput {
  chat: ChatBeingStyled;
  chatStyle: ReturnType<typeof useChatStyle>;
}

/**
 * - `noConversation`: the server does not know the chat yet. The user can try out colours, but not
 *   save them.
 * - `loading` and `failed`: the editor is hidden, because a save would also replace saved colours
 *   that the user has not changed.
 */
type SavedStyleLoadStatus = 'noConversation' | 'loading' | 'failed' | 'loaded';

function getSavedStyleLoadStatus({ chat, chatStyle }: ColorEditorInput): SavedStyleLoadStatus {
  if (!chat.cid) return 'noConversation';
  if (chatStyle.isLoading) return 'loading';
  return chatStyle.details ? 'loaded' : 'failed';
}

/** Holds the user's changes to the custom colours of a chat until they are saved or discarded. */
export function useColorEditor({ chat, chatStyle }: ColorEditorInput) {
  const { t } = useTranslation();
  const { resolvedStyle, readAgain } = chatStyle;
  const savedStyleState = getSavedStyleLoadStatus({ chat, chatStyle });
  const canBeSaved = savedStyleState === 'loaded';
  const savedColors = resolvedStyle.customBubbleStyle ?? {};
  /**
   * The custom colours after the user has changed them on this screen. Undefined before the first
   * change.
   */
  const [editedColors, setEditedColors] = useState<CustomBubbleStyle>();
  const styleSaver = useSaveChatStyle(chat.cid, editedColors);
  /**
   * Only the colours that the user has chosen. All other parts of the bubbles have default colours.
   */
  const chosenColors = editedColors ?? savedColors;
  const hasUnsavedChanges = canBeSaved && hasColorChanges(chosenColors, savedColors);
  // If the chat uses a theme, allow saving even unchanged colours, because they replace the theme.
  const isWorthSaving = hasUnsavedChanges || resolvedStyle.bubbleTheme !== undefined;

  /**
   * Saves the colours, and then calls `onSaved`. Does not call `onSaved` if the save fails, or if
   * the user has left the screen or changed the colours again.
   */
  const save = (onSaved: () => void): void =>
    void styleSaver.save(buildCustomBubbleStyleChange(chat, chosenColors), onSaved);

  return {
    savedStyleState,
    loadAgain: readAgain,
    colors: addDefaultColors(chosenColors),
    hasUnsavedChanges,
    setColor: (field: BubbleColorField, color: string) =>
      setEditedColors({ ...chosenColors, [field]: color }),
    resetColors: () => setEditedColors({}),
    canSave: canBeSaved && isWorthSaving && !styleSaver.isSaving,
    save,
    /**
     * Call this when the user leaves the editor with unsaved changes. Calls `leave` unless the user
     * cancels, the save fails, or an earlier save is still running.
     */
    askToSave(leave: () => void): void {
      if (styleSaver.isSaving) {
        // Keep the editor open until the save has ended, so that the user can retry if the save
        // fails.
        toast(t('正在保存...'), { id: 'saving' });
        return;
      }
      const discard = () => {
        setEditedColors(undefined);
        leave();
      };
      showAlert(t('未保存的修改'), t('您有未保存的修改，是否保存？'), [
        { text: t('保存'), onPress: () => save(leave) },
        { text: t('放弃修改'), style: 'destructive', onPress: discard },
        { text: t('取消'), style: 'cancel' },
      ]);
    },
  };
}

export type ColorEditor = ReturnType<typeof useColorEditor>;
