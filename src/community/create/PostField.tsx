import { useTranslation } from 'react-i18next';
import { Pressable, Text, TextInput, View } from 'react-native';
import type { Contact } from '@/model';
import { useLengthLimit } from '@/ui/kit';
import { keepFocusProps } from '@/ui/kit/keepFocusProps';
import { rgbToHex, useTheme } from '@/ui/theme';
import { CommunityAuthorAvatar } from '../post';
import { completeMention, shouldRejectEdit, shouldSuggestMention } from './mentions';

export const COMMUNITY_POST_MAX_LENGTH = 500;

const FIELD_CLASS = 'py-2 text-[16px] leading-6';

interface PostFieldProps {
  text: string;
  /** The role that the post can mention. */
  role?: Contact;
  onChange: (text: string) => void;
}

/** The text field of the post. After an "@", it suggests the name of the role. */
export function PostField({ text, role, onChange }: PostFieldProps) {
  const { t } = useTranslation();
  const { colors } = useTheme();
  const name = role?.name ?? '';
  const limitedInputProps = useLengthLimit({
    value: text,
    maxLength: COMMUNITY_POST_MAX_LENGTH,
    onChangeText: (newText) => {
      if (!shouldRejectEdit(text, newText, name)) onChange(newText);
    },
  });
  return (
    <>
      <View className="min-h-11">
        {/*
         * In browsers, text fields do not grow with their text, so an invisible copy of the text
         * sets the height.
         */}
        <Text aria-hidden className={`opacity-0 ${FIELD_CLASS}`}>{`${text}\u200b`}</Text>
        <TextInput
          autoFocus
          multiline
          {...limitedInputProps}
          placeholder={t('发生了什么？')}
          placeholderTextColor={rgbToHex(colors.textMuted)}
          accessibilityLabel={t('发生了什么？')}
          className={`absolute inset-0 h-full w-full text-text outline-none ${FIELD_CLASS}`}
        />
      </View>
      {role && shouldSuggestMention(text, name) ? (
        <Pressable
          role="button"
          className="flex-row items-center gap-3 py-2 active:opacity-70"
          onPress={() => onChange(completeMention(text, name))}
          {...keepFocusProps}
        >
          <CommunityAuthorAvatar kind="role" size={48} uri={role.avatar} name={name} />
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
