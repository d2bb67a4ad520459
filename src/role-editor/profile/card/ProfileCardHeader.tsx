/*
 * Renders the header of the card from a role's profile and reports its height through `onLayout`.
 * The avatar stands beside the name and creator, and `IdentityTags` adds up to two rows of pills
 * below them. A missing name becomes a dash, while other missing facts leave out their pill or
 * row.
 */
import { useTranslation } from 'react-i18next';
import { Text, View, type LayoutChangeEvent } from 'react-native';
import { formatAgeHeightAndBirthday } from '@/roles/profile';
import { FemaleIcon, MaleIcon } from '@/ui/icons';
import { Avatar } from '@/ui/kit';
import { FIGMA_COLOR_TOKENS, useTheme } from '@/ui/theme';
import type { RoleProfileData } from '../roleProfile';
import { AttrPill } from './AttrPill';
import { CreatorNameButton } from './CreatorHandleLabel';
import { getRoleOccupations, trimText } from './profileTexts';

interface ProfileCardHeaderProps {
  profile: RoleProfileData;
  onCreatorPress?: () => void;
  /**
   * Belongs on the outermost view, so that the height includes the rows of pills. Until this
   * height arrives, `getCardLayout` treats the card as not measured and cannot shorten its texts.
   */
  onLayout: (event: LayoutChangeEvent) => void;
}

/** The top of the profile's card: avatar, name, creator and short facts. */
export function ProfileCardHeader({ profile, onCreatorPress, onLayout }: ProfileCardHeaderProps) {
  const { colorScheme } = useTheme();
  const { grey20, linePrimary } = FIGMA_COLOR_TOKENS[colorScheme];
  return (
    <View onLayout={onLayout}>
      <View className="flex-row items-center gap-3.5">
        <View className="-m-px rounded-full border" style={{ borderColor: grey20 }}>
          <Avatar uri={profile.avatar} size={76} name={trimText(profile.name)} />
        </View>
        <View className="min-w-0 flex-1">
          <Text
            role="heading"
            numberOfLines={2}
            className="text-[18px] font-semibold leading-[26px]"
            style={{ color: linePrimary }}
          >
            {trimText(profile.name) || '—'}
          </Text>
          <CreatorNameButton name={profile.creatorName} className="mt-1" onPress={onCreatorPress} />
        </View>
      </View>
      <IdentityTags profile={profile} />
    </View>
  );
}

function IdentityTags({ profile }: { profile: RoleProfileData }) {
  const { t, i18n } = useTranslation();
  const facts = formatAgeHeightAndBirthday(profile, i18n.language, t);
  // Any other gender gets no pill. Without this check, a profile with no gender and no facts would
  // still render an empty row, whose top margin would add to the measured header height.
  const hasGender = profile.gender === 'male' || profile.gender === 'female';
  // All occupations share one pill, so two of them read "a/b". An empty list gives an empty
  // string, which hides the row.
  const identity = getRoleOccupations(profile).join('/');

  return (
    <>
      {hasGender || facts.length > 0 ? (
        <View className="mt-3 flex-row flex-wrap gap-2">
          {profile.gender === 'male' ? (
            <AttrPill label={t('男')}>
              <MaleIcon width={12} height={12} />
            </AttrPill>
          ) : null}
          {profile.gender === 'female' ? (
            <AttrPill label={t('女')}>
              <FemaleIcon width={10} height={14} />
            </AttrPill>
          ) : null}
          {facts.map((fact, index) => (
            <AttrPill key={index}>{fact}</AttrPill>
          ))}
        </View>
      ) : null}
      {identity ? (
        <View className="mt-3 flex-row">
          <AttrPill textClassName="text-[12px]">{identity}</AttrPill>
        </View>
      ) : null}
    </>
  );
}
