import { Image } from 'expo-image';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { sensorTrack } from '@/core/analytics';
import { atomStore, selectedTopicAtom } from '@/core/state';
import { TopicModalCloseIcon } from '@/ui/icons';
import { Button, goBackOrToTabs, GradientButton, SheetInModal, ThemedText } from '@/ui/kit';
import type { TopicItem } from './topicApi';
import { TOPIC_COLORS, topicBackgroundImage } from './topicStyle';
import { ConversationStarterText } from './ConversationStarterText';

interface TopicModalProps {
  topic?: TopicItem;
  onClose: () => void;
}

/**
 * Passes a topic to the composer of the open chat. The composer sends the topic when the user is
 * back in the chat (`useSendTopicWhenChosen`).
 */
const sendTopicInChat = (topic: TopicItem): void =>
  // The copy is needed only for TypeScript: the atom's type has an index signature, which the
  // interface `TopicItem` lacks.
  atomStore.set(selectedTopicAtom, { ...topic });

/**
 * Shows the full text of a topic, with a button that sends the topic in the chat. Some labels are
 * not translated, because topics exist only in Chinese.
 */
export function TopicModal({ topic, onClose }: TopicModalProps) {
  const { t } = useTranslation();

  const send = () => {
    if (!topic) return;
    sendTopicInChat(topic);
    onClose();
    sensorTrack.click('create_message_click', {
      content_info: { id: String(topic.id), type: 'topic' },
    });
    goBackOrToTabs();
  };

  return (
    <SheetInModal
      show={topic !== undefined}
      aria-label="话题"
      enableContentPanningGesture={false}
      className="overflow-hidden"
      onClose={onClose}
    >
      <Image
        source={topicBackgroundImage}
        contentFit="cover"
        accessibilityLabel=""
        style={StyleSheet.absoluteFill}
      />
      <View className="mb-3 min-h-11 w-full items-center justify-center">
        <ThemedText type="lg" role="heading" className="font-semibold" color={TOPIC_COLORS.title}>
          话题
        </ThemedText>
        <Button
          accessibilityLabel={t('关闭')}
          className="absolute left-0 h-11 w-11 rounded-full"
          onPress={onClose}
        >
          <TopicModalCloseIcon />
        </Button>
      </View>
      <ConversationStarterText content={topic?.content ?? ''} />
      <GradientButton text="發送至對話" className="mt-6 w-full" onPress={send} />
    </SheetInModal>
  );
}
