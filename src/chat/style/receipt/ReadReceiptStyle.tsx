import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { useRouteParams } from '@/core/routes';
import { useContact } from '@/roles/contacts';
import type { ReadReceiptStyleKey } from '@/ui/bubbles';
import { ListPlaceholder, Navbar } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import { resolveBubbleStyleColors } from '../../message/style/bubbleColors';
import { useChatStyleConfig } from '../../message/style/useChatStyleConfig';
import { getRolePageInfo } from '../getRolePageInfo';
import { PreviewCard } from '../page/PreviewCard';
import { SaveBar } from '../page/SaveBar';
import { StyleListWithPreview } from '../page/StyleListWithPreview';
import { StyleTiles } from '../page/StyleTiles';
import { SampleMessage } from './SampleMessage';
import { StyleCard } from './StyleCard';
import { useReadReceiptChoice } from './useReadReceiptChoice';

const GAP = 5;

/** Sends a page view to analytics each time the screen gets the focus. */
function useTrackPageView(roleId: string): void {
  useFocusEffect(
    useCallback(() => {
      const page_info = getRolePageInfo(roleId);
      sensorTrack.setPathname('/chat/read-receipt-style');
      sensorTrack.updatePageInfo(page_info);
      sensorTrack.pageView({ page_info });
      return () => sensorTrack.clearPageInfo();
    }, [roleId]),
  );
}

interface ReadReceiptStylePreviewProps {
  styleKey: ReadReceiptStyleKey;
  cid?: string;
}

/** Two sample messages with the selected read receipt, in the colours of the chat. */
function ReadReceiptStylePreview({ styleKey, cid }: ReadReceiptStylePreviewProps) {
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

export function ReadReceiptStyle() {
  const { t } = useTranslation();
  const { id = '' } = useRouteParams<{ id: string }>();
  const cid = useContact(id).contact?.cid;
  useTrackPageView(id);
  const choice = useReadReceiptChoice(cid, (event, content_info) =>
    sensorTrack.click(event, { page_info: getRolePageInfo(id), content_info }),
  );
  return (
    <View className="flex-1 bg-surface">
      <Navbar transparent title={t('已读样式')} />
      <StyleListWithPreview
        preview={<ReadReceiptStylePreview styleKey={choice.selectedStyle} cid={cid} />}
        title={t('已读样式')}
      >
        {choice.areOptionsLoaded ? (
          <StyleTiles
            label={t('已读样式')}
            gap={GAP}
            rowGap={12}
            items={choice.options}
            renderTile={(option) => (
              <StyleCard
                option={option}
                isChosen={option.key === choice.selectedStyle}
                onPress={() => choice.select(option)}
              />
            )}
          />
        ) : (
          <ListPlaceholder {...choice.listState} />
        )}
      </StyleListWithPreview>
      <SaveBar isSaved={choice.isSaved} disabled={!choice.canSave} onSave={choice.save} />
    </View>
  );
}
