import { useTranslation } from 'react-i18next';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Arrow } from '@/ui/icons';
import { Avatar } from '@/ui/kit';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';
import { CreatorNameButton } from '../card/CreatorHandleLabel';
import { trimText } from '../card/profileTexts';
import type { RoleProfileData } from '../roleProfile';

interface ImmersiveProfileBarContentProps {
  profile: RoleProfileData;
  onPress?: () => void;
  onCreatorPress?: () => void;
}

/**
 * The avatar, name and creator of a role, in the small bar that remains when the user closes the
 * profile's card.
 */
export function ImmersiveProfileBarContent({
  profile,
  onPress,
  onCreatorPress,
}: ImmersiveProfileBarContentProps) {
  const { t } = useTranslation();
  const { linePrimary, lineSecondary } = FIGMA_COLOR_TOKENS[useTheme().colorScheme];
  const name = trimText(profile.name) || '—';
  return (
    <View>
      {onPress ? (
        // Buttons must not be nested. So this button is behind the content, which contains the
        // creator's button.
        <Pressable
          role="button"
          aria-label={`${t('展开')} ${name}`}
          onPress={onPress}
          style={StyleSheet.absoluteFill}
        />
      ) : null}
      <View pointerEvents="box-none" className="flex-row items-center gap-3 px-4 py-3.5">
        <View pointerEvents="none">
          <Avatar uri={profile.avatar} size={48} name={trimText(profile.name)} />
        </View>
        <View pointerEvents="box-none" className="min-w-0 flex-1">
          {/* On Android, a text without this wrapper would intercept touches. */}
          <View pointerEvents="none">
            <Text
              role="heading"
              numberOfLines={1}
              className="text-[17px] font-semibold leading-[22px]"
              style={{ color: linePrimary }}
            >
              {name}
            </Text>
          </View>
          <CreatorNameButton
            name={profile.creatorName}
            className="mt-0.5"
            onPress={onCreatorPress}
          />
        </View>
        <View pointerEvents="none">
          <Arrow size={20} color={lineSecondary} />
        </View>
      </View>
    </View>
  );
}
