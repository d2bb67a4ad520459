import { useTranslation } from 'react-i18next';
import { Pressable, Text, View } from 'react-native';
import type { Contact } from '@/model';
import { GrowingTextInput } from '@/ui/kit';
import { WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS } from '@/ui/kit/WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS';
import { CommunityAuthorAvatar } from '../post';
import { completeMention, isAddingDuplicateMention, shouldSuggestMention } from './mentions';

export const COMMUNITY_POST_MAX_LENGTH = 500;

interface PostFieldProps {
  text: string;
  /** The role that the post can mention. */
  role: Contact;
  onChange: (text: string) => void;
}

/** The text field of the post. After an "@", it suggests the name of the role. */
export function PostField({ text, role, onChange }: PostFieldProps) {
  const { t } = useTranslation();
  const { name, avatar } = role;
  return (
    <>
      <View className="min-h-11">
        <GrowingTextInput
          autoFocus
          value={text}
          maxLength={COMMUNITY_POST_MAX_LENGTH}
          placeholder={t('发生了什么？')}
          className="py-2 text-[16px] leading-6 outline-none"
          onChangeText={(newText) => {
            if (!isAddingDuplicateMention(text, newText, name)) onChange(newText);
          }}
        />
      </View>
      {shouldSuggestMention(text, name) ? (
        <Pressable
          role="button"
          className="flex-row items-center gap-3 py-2 active:opacity-70"
          onPress={() => onChange(completeMention(text, name))}
          {...WEB_PROPS_TO_KEEP_TEXT_FIELD_FOCUS}
        >
          <CommunityAuthorAvatar kind="role" size={48} uri={avatar} name={name} />
          <Text
            numberOfLines={1}
            className="shrink text-[16px] font-medium leading-[22px] text-text"
          >
            {name}
          </Text>
        </Pressable>
      ) : null}
    </>
  );
}
