import { Image } from 'expo-image';
import { useState } from 'react';
import { View } from 'react-native';
import { buildQiniuUrl, getSoundUrl } from '@/core/uploads';
import type { Contact, LocalMessage } from '@/model';
import { files } from '@/platform/files';
import { Sticker } from '../../message/content/Sticker';
import { MessageContext } from '../../message/MessageContext';
import { VoiceMessagePlayer } from '../../message/voice/VoiceMessagePlayer';
import type { ChatSearchResultContent } from '../content/getChatSearchResultContent';
import { SearchResultSnippet } from './SearchResultSnippet';
import { useSearchScreenColors } from './useSearchScreenColors';

const IMAGE_STYLE = { width: 110, height: 110 };
const VOICE_BUBBLE_CORNER_STYLE = { borderTopLeftRadius: 0, borderTopRightRadius: 16 };
/** The total width of the padding and the border around a transcript, in points. */
const TRANSCRIPT_INSET_WIDTH = 30;

type ContentOfKind<Kind> = Extract<ChatSearchResultContent, { kind: Kind }>;
type MediaResultContent = ContentOfKind<'image' | 'voice' | 'sticker'>;

/** Whether `SearchResultMedia` can show the content. False for texts and images without a file. */
export const canShowResultMedia = (
  content: ChatSearchResultContent,
): content is MediaResultContent =>
  content.kind === 'image' ? !!(content.qiniuKey || content.uri) : content.kind !== 'text';

interface SearchResultMediaProps<Content = MediaResultContent> {
  message: LocalMessage;
  content: Content;
  contact?: Contact;
  query: string;
  /** The available width, in points. */
  width: number;
}

/** Returns a URI from which the device can load the image or the recording. */
function resolveMediaUri({
  uri,
  qiniuKey,
  kind,
}: ContentOfKind<'image' | 'voice'>): string | undefined {
  if (!qiniuKey) return uri && files.toLoadableUri(uri);
  if (/^https?:\/\//i.test(qiniuKey)) return qiniuKey;
  return kind === 'image' ? buildQiniuUrl(qiniuKey.replace(/^\/+/, '')) : getSoundUrl(qiniuKey);
}

/** A voice message with its transcript. */
function VoiceResult({
  message,
  content,
  contact,
  query,
  width,
}: SearchResultMediaProps<ContentOfKind<'voice'>>) {
  const { line } = useSearchScreenColors();
  return (
    <View className="items-start gap-1">
      {/*
       * Hide the player from screen readers, because their users open the chat by pressing the row,
       * and play the message there.
       */}
      <View aria-hidden>
        {/* `VoiceMessagePlayer` reads the colours of the bubble from this context. */}
        <MessageContext.Provider value={{ message, contact }}>
          <VoiceMessagePlayer
            disabled
            // Shows the message in the colours of the user's bubbles.
            isUser
            url={resolveMediaUri(content)}
            duration={content.duration}
            style={VOICE_BUBBLE_CORNER_STYLE}
          />
        </MessageContext.Provider>
      </View>
      {content.text ? (
        <View
          className="max-w-full rounded-2xl border px-3.5 py-[7px]"
          style={{ borderColor: line }}
        >
          <SearchResultSnippet
            text={content.text}
            query={query}
            width={width - TRANSCRIPT_INSET_WIDTH}
          />
        </View>
      ) : null}
    </View>
  );
}

/** An image from the user. If the image cannot be loaded, shows its description. */
function ImageResult({
  content,
  query,
  width,
}: Omit<SearchResultMediaProps<ContentOfKind<'image'>>, 'message'>) {
  const [hasFailed, setHasFailed] = useState(false);
  if (hasFailed) return <SearchResultSnippet text={content.text} query={query} width={width} />;
  return (
    <View className="overflow-hidden rounded-xl bg-surface-muted">
      <Image
        source={resolveMediaUri(content)}
        accessibilityLabel={content.text}
        contentFit="cover"
        cachePolicy="memory-disk"
        style={IMAGE_STYLE}
        onError={() => setHasFailed(true)}
      />
    </View>
  );
}

export function SearchResultMedia({ content, ...props }: SearchResultMediaProps) {
  switch (content.kind) {
    case 'image':
      return <ImageResult key={props.message.id} {...props} content={content} />;
    case 'voice':
      return <VoiceResult {...props} content={content} />;
    case 'sticker': {
      const { stickerId, name, image } = content;
      return <Sticker sticker={{ id: stickerId, name, image }} size={80} />;
    }
  }
}
