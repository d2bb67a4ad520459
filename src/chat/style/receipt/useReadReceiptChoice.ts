import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { AnalyticsProperties } from '@/core/analytics';
import type { ReadReceiptStyleKey } from '@/ui/bubbles';
import { goBackOrToTabs } from '@/ui/kit';
import { createStoreItemsQuery } from '../storeItems';
import { useChatStyle } from '../useChatStyle';
import { useSaveChatStyle, type ChatStyleChange } from '../useSaveChatStyle';
import { getReadReceiptOptions, type ReadReceiptOption } from './receiptOptions';

export type ReadReceiptClickTracker = (
  event: string,
  contentInfo: AnalyticsProperties['content_info'],
) => void;

/**
 * Holds the read-receipt style that the user has selected, and saves it. Until the user selects a
 * style, this is the style that the chat already uses.
 */
export function useReadReceiptChoice(cid: string | undefined, track: ReadReceiptClickTracker) {
  const { t } = useTranslation();
  const styleInUse = useChatStyle(cid).resolvedStyle.readReceiptStyleKey;
  const [selection, setSelection] = useState<ReadReceiptStyleKey>();
  const selectedStyle = selection ?? styleInUse;
  const list = useQuery(createStoreItemsQuery('READ_MESSAGE_STYLE'));
  const options = getReadReceiptOptions(t('默认'), list.data);
  const selectedOption = options.find(({ key }) => key === selectedStyle);
  const { isSaving, save } = useSaveChatStyle(cid, selectedStyle);
  const canSave = cid !== undefined && selectedOption !== undefined && !isSaving;
  return {
    options,
    /** Whether the shop's styles are loaded. Until then, `options` has only the default style. */
    areOptionsLoaded: list.data !== undefined,
    listState: {
      isLoading: list.isLoading,
      isError: list.isError,
      onRetry: () => void list.refetch(),
    },
    selectedStyle,
    isSaved: selectedStyle === styleInUse,
    canSave,
    select(option: ReadReceiptOption): void {
      track('content_click', { id: option.id, type: 'READ_STYLE' });
      setSelection(option.key);
    },
    /** Saves the selected style, and then closes the screen. */
    save(): void {
      if (!canSave) return;
      const choice: ChatStyleChange = {
        // The server resets the style to the default if the id is null.
        changes: { readStyleItemId: selectedOption.id ?? null },
        onAccepted: () =>
          track('edit_settings_click', { id: selectedOption.id, title: 'read_style' }),
      };
      void save(choice, goBackOrToTabs);
    },
  };
}
