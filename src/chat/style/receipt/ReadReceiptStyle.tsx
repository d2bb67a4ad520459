import { useQuery } from '@tanstack/react-query';
import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack, type AnalyticsProperties } from '@/core/analytics';
import { useRouteParams } from '@/core/routes';
import { useContact } from '@/roles/contacts';
import type { ReadReceiptStyleKey } from '@/ui/bubbles';
import { ListPlaceholder, Navbar } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import { resolveBubbleStyleColors } from '../../message/style/bubbleColors';
import { useChatStyleConfig } from '../../message/style/useChatStyleConfig';
import { PreviewCard } from '../page/PreviewCard';
import { SaveBar } from '../page/SaveBar';
import { StyleList } from '../page/StyleList';
import { StyleTiles } from '../page/StyleTiles';
import { createStoreItemsQuery } from '../storeItems';
import { useChatStyle } from '../useChatStyle';
import { getReadReceiptOptions, type ReadReceiptOption } from './receiptOptions';
import { SampleMessage } from './SampleMessage';
import { StyleCard } from './StyleCard';
import { useReceiptSave } from './useReceiptSave';

const GAP = 5;

/**
 * Holds the selected style. Initially selects the style that is saved for the chat, as soon as it
 * is loaded.
 */
function useReceiptChoice(inUse: ReadReceiptStyleKey, isKnown: boolean) {
  const [initialStyle, setInitialStyle] = useState<ReadReceiptStyleKey>();
  const [pressedStyle, select] = useState<ReadReceiptStyleKey>();
  if (!initialStyle && isKnown) setInitialStyle(inUse);
  return { selected: pressedStyle ?? initialStyle ?? inUse, select };
}

/** Sends a page view to analytics. Returns a function that sends click events. */
function useReceiptTracking(id = '', title = '') {
  useFocusEffect(
    useCallback(() => {
      const page_info = { id, title, type: 'ROLE' };
      sensorTrack.setPathname('/chat/read-receipt-style');
      sensorTrack.updatePageInfo(page_info);
      sensorTrack.pageView({ page_info });
      return () => sensorTrack.clearPageInfo();
    }, [id, title]),
  );
  return (event: string, content_info: AnalyticsProperties['content_info']) =>
    sensorTrack.click(event, { page_info: { id, title, type: 'ROLE' }, content_info });
}

/** The screen where the user chooses the style of read receipts in a chat. */
export function ReadReceiptStyle() {
  const { t } = useTranslation();
  const { id = '' } = useRouteParams<{ id: string }>();
  const { contact } = useContact(id);
  const track = useReceiptTracking(contact?.id, contact?.name);

  const { resolvedStyle, isKnown } = useChatStyle(contact?.cid);
  const inUse = resolvedStyle.readReceiptStyleKey;
  const { selected, select } = useReceiptChoice(inUse, isKnown);
  const list = useQuery(createStoreItemsQuery('READ_MESSAGE_STYLE'));
  const options = getReadReceiptOptions(t('默认'), list.data);
  const selectedOption = options.find(({ key }) => key === selected);

  const { isSaving, save, keepScreenOpen } = useReceiptSave(contact?.cid, (option) =>
    track('edit_settings_click', { id: option.id, title: 'read_style' }),
  );
  const selectOption = (option: ReadReceiptOption) => {
    track('content_click', { id: option.id, type: 'READ_STYLE' });
    select(option.key);
    keepScreenOpen();
  };

  const { customBubbleStyle } = useChatStyleConfig(contact?.cid);
  const colors = resolveBubbleStyleColors(useTheme().colors, customBubbleStyle);
  const sampleProps = { themeKey: selected, colors };
  const preview = (
    <PreviewCard title={t('已读预览')} styleKey={selected}>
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
  return (
    <View className="flex-1 bg-surface">
      <Navbar transparent title={t('已读样式')} />
      <StyleList preview={preview} title={t('已读样式')}>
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
                isChosen={option.key === selected}
                onPress={() => selectOption(option)}
              />
            ))}
          </StyleTiles>
        )}
      </StyleList>
      <SaveBar
        isSaved={selected === inUse}
        disabled={!contact?.cid || isSaving}
        onSave={() => selectedOption && void save(selectedOption)}
      />
    </View>
  );
}
