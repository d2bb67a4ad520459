import { useQuery } from '@tanstack/react-query';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { useRouteParams } from '@/core/routes';
import { useContact } from '@/roles/contacts';
import { ListStandIn, Navbar } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import { resolveBubbleStyleColors } from '../../message/style/bubbleColors';
import { PreviewCard } from '../page/PreviewCard';
import { SaveBar } from '../page/SaveBar';
import { StyleList } from '../page/StyleList';
import { StyleTiles } from '../page/StyleTiles';
import { storeItemsQuery } from '../storeItems';
import { useChatStyle } from '../useChatStyle';
import { useChatStyleConfig } from '../../message/style/useChatStyleConfig';
import { getReadReceiptOptions, type ReadReceiptOption } from './receiptOptions';
import { SampleMessage } from './SampleMessage';
import { StyleCard } from './StyleCard';
import { useReceiptChoice } from './useReceiptChoice';
import { useReceiptSave } from './useReceiptSave';
import { useReceiptTracking } from './useReceiptTracking';

const GAP = 5;

/** Where the user chooses how the chat with a role shows what was read. */
export function ReadReceiptStyle() {
  const { t } = useTranslation();
  const { id = '' } = useRouteParams<{ id: string }>();
  const { contact } = useContact(id);
  const track = useReceiptTracking(contact?.id, contact?.name);

  const { resolvedStyle, isKnown } = useChatStyle(contact?.cid);
  const inUse = resolvedStyle.readReceiptStyleKey;
  const { selected, select } = useReceiptChoice(inUse, isKnown);
  const list = useQuery(storeItemsQuery('READ_MESSAGE_STYLE'));
  const options = getReadReceiptOptions(t('默认'), list.data);
  const selectedOption = options.find(({ key }) => key === selected);

  const { isSaving, save, stay } = useReceiptSave(contact?.cid, (option) =>
    track('edit_settings_click', { id: option.id, title: 'read_style' }),
  );
  const choose = (option: ReadReceiptOption) => {
    track('content_click', { id: option.id, type: 'READ_STYLE' });
    select(option.key);
    stay();
  };

  const { customBubbleStyle } = useChatStyleConfig(contact?.cid);
  const colors = resolveBubbleStyleColors(useTheme().colors, customBubbleStyle);
  const sample = { themeKey: selected, colors };
  const preview = (
    <PreviewCard title={t('已读预览')} look={selected}>
      <SampleMessage
        {...sample}
        sender="role"
        text={t('这是对方发来的消息')}
        textColor={colors.otherTextColor}
      />
      <SampleMessage
        {...sample}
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
          <ListStandIn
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
                onPress={() => choose(option)}
              />
            ))}
          </StyleTiles>
        )}
      </StyleList>
      <SaveBar
        isInUse={selected === inUse}
        disabled={!contact?.cid || isSaving}
        onSave={() => selectedOption && void save(selectedOption)}
      />
    </View>
  );
}
