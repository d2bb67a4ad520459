import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View, type LayoutChangeEvent, type ViewProps } from 'react-native';
import { cn } from '@/core/app';
import { Avatar, Button, type AvatarProps } from '@/ui/kit';
import { useTheme } from '@/ui/theme';
import { CreatorCardBackground, SEAL_WIDTH_WITH_MARGIN } from './CreatorCardBackground';
import { CollapsibleBio } from './CollapsibleBio';

export interface CreatorProfileCardProps {
  avatar: AvatarProps['uri'];
  name?: string;
  bio?: string;
  /** Whether the card belongs to the user. If so, empty fields invite the user to fill them in. */
  isOwner?: boolean;
  /** Whether the name and the bio are loaded. Until then, missing texts leave an empty space. */
  isLoaded?: boolean;
  /** Replaces the default text for an empty bio. */
  emptyBioText?: string;
  className?: string;
  onPressEmptyName?: () => void;
  onPressEmptyBio?: () => void;
}

/** The horizontal padding of the card (`px-6`), in points. */
const CARD_PADDING = 24;
/** The width that the seal in the corner of the card takes up beside the name. */
const SPACE_FOR_SEAL_BESIDE_NAME = SEAL_WIDTH_WITH_MARGIN - CARD_PADDING;

const getLayoutWidth = ({ nativeEvent }: LayoutChangeEvent): number => nativeEvent.layout.width;

export function CreatorProfileCard({
  avatar,
  name = '',
  bio = '',
  isOwner = false,
  isLoaded = true,
  emptyBioText,
  className,
  onPressEmptyName,
  onPressEmptyBio,
}: CreatorProfileCardProps) {
  const { colorScheme } = useTheme();
  const [nameWidth, setNameWidth] = useState(0);
  /** The width that is available for the name. Infinite until it is measured. */
  const [maxNameWidth, setMaxNameWidth] = useState(Infinity);
  const isSealCovered = nameWidth > maxNameWidth - SPACE_FOR_SEAL_BESIDE_NAME;
  const trimmedName = name.trim();
  const trimmedBio = bio.trim();
  const hasPrompts = isOwner && isLoaded;

  return (
    <View
      className={cn('mx-4 rounded-[40px] px-6 pb-[18px] pt-5', className)}
      style={colorScheme === 'light' && { boxShadow: '0 12px 36px rgba(194, 65, 107, 0.11)' }}
    >
      <CreatorCardBackground isSealCovered={isSealCovered} />
      <View className="flex-row items-center gap-4">
        <View className="rounded-full border border-primary/40 p-0.5">
          <Avatar uri={avatar} size={80} name={trimmedName} />
        </View>
        <View
          className="min-w-0 flex-1"
          onLayout={(event) => setMaxNameWidth(getLayoutWidth(event))}
        >
          <CreatorName
            name={trimmedName}
            hasPrompt={hasPrompts}
            onPressEmptyName={onPressEmptyName}
            onLayout={(event) => setNameWidth(getLayoutWidth(event))}
          />
        </View>
      </View>
      <View className="mt-3">
        {trimmedBio ? (
          <CollapsibleBio bio={trimmedBio} />
        ) : (
          <EmptyBio
            text={emptyBioText}
            isLoaded={isLoaded}
            hasPrompt={hasPrompts}
            onPress={onPressEmptyBio}
          />
        )}
      </View>
    </View>
  );
}

interface CreatorNameProps {
  name: string;
  /** Whether a missing name is replaced by an invitation to enter one. */
  hasPrompt: boolean;
  onPressEmptyName?: () => void;
  onLayout: ViewProps['onLayout'];
}

function CreatorName({ name, hasPrompt, onPressEmptyName, onLayout }: CreatorNameProps) {
  const { t } = useTranslation();
  const text = name || (hasPrompt ? t('点击设置创作者昵称') : '');
  if (!text) return null;
  if (name || !onPressEmptyName) {
    return (
      <Text
        role="heading"
        numberOfLines={1}
        onLayout={onLayout}
        className="self-start text-[18px] font-semibold leading-[26px] text-text"
      >
        {text}
      </Text>
    );
  }
  return (
    <Button
      text={text}
      className="min-h-11 self-start"
      textClassName="text-left text-[16px] font-semibold leading-[22px] text-text"
      onLayout={onLayout}
      onPress={onPressEmptyName}
    />
  );
}

const EMPTY_BIO_CLASS = 'text-[14px] leading-[22px] text-text/70';

interface EmptyBioProps {
  /** Replaces the default text for an empty bio. */
  text?: string;
  /** Whether the bio is loaded. If not, an empty line is shown. */
  isLoaded: boolean;
  /** Whether the text invites the user to write a bio. */
  hasPrompt: boolean;
  onPress?: () => void;
}

function EmptyBio({ text, isLoaded, hasPrompt, onPress }: EmptyBioProps) {
  const { t } = useTranslation();
  const defaultText = t(
    hasPrompt ? '點擊這裡，介紹自己吧～' : '這裡還空空的，等創作者來寫點什麼～',
  );
  const shownText = isLoaded ? text || defaultText : ' ';
  if (!hasPrompt || !onPress) return <Text className={EMPTY_BIO_CLASS}>{shownText}</Text>;
  return (
    <Button
      text={shownText}
      className="min-h-11 justify-start"
      textClassName={`${EMPTY_BIO_CLASS} font-normal`}
      onPress={onPress}
    />
  );
}
