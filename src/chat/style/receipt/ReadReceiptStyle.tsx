import { useQuery } from '@tanstack/react-query';
import { useFocusEffect } from 'expo-router';
import { useCallback, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { useRouteParams } from '@/core/routes';
import { useContact } from '@/roles/contacts';
import type { ReadReceiptStyleKey } from '@/ui/bubbles';
import { goBackOrToTabs, ListPlaceholder, Navbar } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import { resolveBubbleStyleColors } from '../../message/style/bubbleColors';
import { useChatStyleConfig } from '../../message/style/useChatStyleConfig';
import { PreviewCard } from '../page/PreviewCard';
import { SaveBar } from '../page/SaveBar';
import { StyleList } from '../page/StyleList';
import { StyleTiles } from '../page/StyleTiles';
import { createStoreItemsQuery } from '../storeItems';
import { useChatStyle } from '../useChatStyle';
import { useStyleSave, type StyleChange } from '../useStyleSave';
import { getReadReceiptOptions, type ReadReceiptOption } from './receiptOptions';
import { SampleMessage } from './SampleMessage';
import { StyleCard } from './StyleCard';

const GAP = 5;

type ClickTracker = (event: string, contentInfo: AnalyticsProperties['content_info']) => void;

/** Sends a page view to analytics. Returns a function that sends click events. */
function useReceiptTracking(id = '', title = ''): ClickTracker {
  const page_info = useMemo(() => ({ id, title, type: 'ROLE' }), [id, title]);
  useFocusEffect(
    useCallback(() => {
      sensorTrack.setPathname('/chat/read-receipt-style');
      sensorTrack.updatePageInfo(page_info);
      sensorTrack.pageView({ page_info });
      return () => sensorTrack.clearPageInfo();
    }, [page_info]),
  );
  return (event, content_info) => sensorTrack.click(event, { page_info, content_info });
}

/**
 * Holds the read-receipt style that the user has selected, and saves it. At first, the style of the
 * chat is selected. Once this style is loaded, only the user changes the selection.
 */
function useReceiptChoice(cid: string | undefined, track: ClickTracker) {
  const { t } = useTranslation();
  const { resolvedStyle, isKnown } = useChatStyle(cid);
  const styleInUse = resolvedStyle.readReceiptStyleKey;
  const [initialStyle, setInitialStyle] = useState<ReadReceiptStyleKey>();
  const [pressedStyle, setPressedStyle] = useState<ReadReceiptStyleKey>();
  if (!initialStyle && isKnown) setInitialStyle(styleInUse);
  const selectedStyle = pressedStyle ?? initialStyle ?? styleInUse;
  const list = useQuery(createStoreItemsQuery('READ_MESSAGE_STYLE'));
  const options = getReadReceiptOptions(t('默认'), list.data);
  const selectedOption = options.find(({ key }) => key === selectedStyle);
  const { isSaving, save, keepScreenOpen } = useStyleSave(cid);
  return {
    list,
    options,
    selectedStyle,
    isSaved: selectedStyle === styleInUse,
    canSave: cid !== undefined && selectedOption !== undefined && !isSaving,
    select(option: ReadReceiptOption): void {
      track('content_click', { id: option.id, type: 'READ_STYLE' });
      setPressedStyle(option.key);
      keepScreenOpen();
    },
    /** Saves the selected style, and then closes the screen. */
    save(): void {
      if (!selectedOption) return;
      const choice: StyleChange = {
        // The server resets the style to the default if the id is null.
        changes: { readStyleItemId: selectedOption.id ?? null },
        handleSaved: () =>
          track('edit_settings_click', { id: selectedOption.id, title: 'read_style' }),
      };
      void save(choice, goBackOrToTabs);
    },
  };
}

interface ReceiptPreviewProps {
  styleKey: ReadReceiptStyleKey;
  cid?: string;
}

/** Two sample messages with the selected read receipt, in the colours of the chat. */
function ReceiptPreview({ styleKey, cid }: ReceiptPreviewProps) {
  const { t } = useTranslation();
  const { customBubbleStyle } = useChatStyleConfig(cid);
  const colors = resolveBubbleStyleColors(useTheme().colors, customBubbleStyle);
  const sampleProps = { themeKey: styleKey, colors };
  return (
    <PreviewCard title={t('已读预览')} styleKey={styleKey}>
      <SampleMessage
        {...sampleProps}
        sender="role"
        text={t('这是对方发来的消息')}
        textColor={colors.otherTextColor}
      />
      <SampleMessage
        {...sampleProps}
        sender="user"
        text={t('我发送的消息')}
        textColor={colors.selfTextColor}
      />
    </PreviewCard>
  );
}

/** The screen where the user chooses the style of read receipts in a chat. */
export function ReadReceiptStyle() {
  const { t } = useTranslation();
  const { id = '' } = useRouteParams<{ id: string }>();
  const { contact } = useContact(id);
  const cid = contact?.cid;
  const track = useReceiptTracking(contact?.id, contact?.name);

  const { list, options, selectedStyle, ...choice } = useReceiptChoice(cid, track);

  return (
    <View className="flex-1 bg-surface">
      <Navbar transparent title={t('已读样式')} />
      <StyleList
        preview={<ReceiptPreview styleKey={selectedStyle} cid={cid} />}
        title={t('已读样式')}
      >
        {!list.data ? (
          <ListPlaceholder
            isLoading={list.isLoading}
            isError={list.isError}
            onRetry={() => void list.refetch()}
          />
        ) : (
          <StyleTiles label={t('已读样式')} gap={GAP} rowGap={12}>
            {options.map((option) => (
              <StyleCard
                key={option.id ?? option.key}
                option={option}
                isChosen={option.key === selectedStyle}
                onPress={() => choice.select(option)}
              />
            ))}
          </StyleTiles>
        )}
      </StyleList>
      <SaveBar isSaved={choice.isSaved} disabled={!choice.canSave} onSave={choice.save} />
    </View>
  );
}
