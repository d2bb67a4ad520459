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

type ChatStyle = ReturnType<typeof useChatStyle>;

/**
 * - `noConversation`: the server does not know the chat yet. The user can try out colours, but not
 *   save them.
 * - `loading` and `failed`: the editor is hidden, because a save would also replace saved colours
 *   that the user has not changed.
 */
type SavedStyleLoadStatus = 'noConversation' | 'loading' | 'failed' | 'loaded';

function getSavedStyleLoadStatus(cid: string | undefined, style: ChatStyle): SavedStyleLoadStatus {
  if (!cid) return 'noConversation';
  if (style.isLoading) return 'loading';
  return style.details ? 'loaded' : 'failed';
}

/** Holds the custom colours of a chat while the user edits them, and saves them. */
export function useColorEditor(chat: ChatBeingStyled, chatStyle: ChatStyle) {
  const { t } = useTranslation();
  const { bubbleTheme, customBubbleStyle: savedColors = {} } = chatStyle.resolvedStyle;
  const savedStyleState = getSavedStyleLoadStatus(chat.cid, chatStyle);
  /** Undefined until the user changes a colour. */
  const [editedColors, setEditedColors] = useState<CustomBubbleStyle>();
  /** The colours that the user has chosen. All other parts have default colours. */
  const chosenColors = editedColors ?? savedColors;
  const { isSaving, canSave, save } = useSaveChatStyle(
    chat.cid,
    buildCustomBubbleStyleChange(chat, chosenColors),
  );
  const isLoaded = savedStyleState === 'loaded';
  const hasUnsavedChanges = isLoaded && hasColorChanges(chosenColors, savedColors);
  // If the chat uses a theme, allow saving even unchanged colours, because they replace the theme.
  const isWorthSaving = hasUnsavedChanges || (isLoaded && bubbleTheme !== undefined);

  return {
    savedStyleState,
    loadAgain: chatStyle.readAgain,
    colors: addDefaultColors(chosenColors),
    hasUnsavedChanges,
    setColor: (field: BubbleColorField, color: string) =>
      setEditedColors((edited = savedColors) => ({ ...edited, [field]: color })),
    resetColors: () => setEditedColors({}),
    canSave: canSave && isWorthSaving,
    save,
    /**
     * Call this when the user leaves the editor with unsaved changes. Calls `leave` unless the user
     * cancels, the save fails, or an earlier save is still running.
     */
    askToSave(leave: () => void): void {
      if (isSaving) {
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
        { text: t('保存'), onPress: () => void save(leave) },
        { text: t('放弃修改'), style: 'destructive', onPress: discard },
        { text: t('取消'), style: 'cancel' },
      ]);
    },
  };
}

export type ColorEditor = ReturnType<typeof useColorEditor>;
