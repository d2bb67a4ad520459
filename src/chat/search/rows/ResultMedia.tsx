/*
 * Shows the image, voice or sticker of a search result, and falls back to highlighted text when a
 * picture fails to load. `ResultMedia` picks the component by `kind`, and both voices and pictures
 * get their address from `resolveMediaUri`. Every kind other than voice and sticker is drawn as a
 * picture, so text content has to be kept out beforehand, which `hasMedia` can decide.
 */
import { Image } from 'expo-image';
import { useState } from 'react';
import { View } from 'react-native';
import type { Contact, LocalMessage } from '@/model';
import { Sticker } from '../../message/content/Sticker';
import { MessageContext } from '../../message/MessageContext';
import { VoiceMessagePlayer } from '../../message/voice/VoiceMessagePlayer';
import type { ChatSearchResultContent } from '../content/getChatSearchResultContent';
import { resolveMediaUri } from './resolveMediaUri';
import { Snippet } from './Snippet';
import { useSearchColors } from './useSearchColors';

const PHOTO = { width: 110, height: 110 };
const VOICE_SHAPE = { borderTopLeftRadius: 0, borderTopRightRadius: 16 };
/** What stands beside the words in their box. */
const BOX_EDGES = 30;

/**
 * Does nothing, so that nothing inside the provider can change the message through `editMessage`.
 */
const keepAsIs = () => undefined;

interface ResultMediaProps {
  message: LocalMessage;
  content: ChatSearchResultContent;
  contact?: Contact;
  query: string;
  /**
   * The space for the whole result. `ResultVoice` takes `BOX_EDGES` off for its transcript, so 290
   * leaves 260 for the words.
   */
  width: number;
}

/** A voice as it stands in the chat, and what it says. */
function ResultVoice({ message, content, contact, query, width }: ResultMediaProps) {
  const { line } = useSearchColors();
  return (
    <View className="items-start gap-1">
      {/* The row around it is what can be pressed. */}
      <View aria-hidden>
        <MessageContext.Provider value={{ message, contact, editMessage: keepAsIs }}>
          <VoiceMessagePlayer
            disabled
            isUser
            url={resolveMediaUri(content)}
            duration={content.duration}
            style={VOICE_SHAPE}
          />
        </MessageContext.Provider>
      </View>
      {content.text ? (
        <View
          className="max-w-full rounded-2xl border px-3.5 py-[7px]"
          style={{ borderColor: line }}
        >
          <Snippet text={content.text} query={query} width={width - BOX_EDGES} />
        </View>
      ) : null}
    </View>
  );
}

/**
 * An image counts only if it has an address. Voices and stickers count even without one.
 */
export const hasMedia = (content: ChatSearchResultContent): boolean =>
  content.kind === 'image' ? !!resolveMediaUri(content) : content.kind !== 'text';

/** A picture of the user. Where it cannot be had, its description is still worth reading. */
function ResultPicture({ content, query, width }: ResultMediaProps) {
  const [hasFailed, setHasFailed] = useState(false);
  // Reached when `onError` has caused a new render. The snippet gets the full `width`, because it
  // has no box around it here.
  if (hasFailed) return <Snippet text={content.text} query={query} width={width} />;
  return (
    <View className="overflow-hidden rounded-xl bg-surface-muted">
      <Image
        source={resolveMediaUri(content)}
        accessibilityLabel={content.text}
        contentFit="cover"
        cachePolicy="memory-disk"
        style={PHOTO}
        onError={() => setHasFailed(true)}
      />
    </View>
  );
}

/** The picture, the sticker or the voice of a result. */
export function ResultMedia(props: ResultMediaProps) {
  // The defaults fill in fields that a sticker's content may lack. The other kinds read
  // `props.content` themselves.
  const { kind, stickerId = '', name = '', image = '' } = props.content;
  if (kind === 'voice') return <ResultVoice {...props} />;
  if (kind === 'sticker') return <Sticker sticker={{ id: stickerId, name, image }} size={80} />;
  return <ResultPicture {...props} />;
}
