import { useTranslation } from 'react-i18next';
import { Pressable, View } from 'react-native';
import type { Contact } from '@/model';
import { formatAgeHeightAndBirthday, splitIdentityTags } from '@/roles/profile';
import { FemaleIcon, MaleIcon, RoleCardBackground } from '@/ui/icons';
import { Avatar, ThemedText } from '@/ui/kit';

const PILL_CLASSES =
  'min-h-[26px] max-w-full justify-center rounded-full bg-white/80 px-2.5 py-0.5 dark:bg-white/10';

const ProfilePill = ({ children }: { children: string }) => (
  <View className={PILL_CLASSES}>
    <ThemedText type="comment" numberOfLines={1}>
      {children}
    </ThemedText>
  </View>
);

const GENDERS = {
  male: { Icon: MaleIcon, color: '#3ABDFF', label: '男' },
  female: { Icon: FemaleIcon, color: '#FF9CBE', label: '女' },
};

const isKnownGender = (gender?: string): gender is keyof typeof GENDERS =>
  gender === 'male' || gender === 'female';

function GenderPill({ gender }: { gender: keyof typeof GENDERS }) {
  const { t } = useTranslation();
  const { Icon, color, label } = GENDERS[gender];
  return (
    <View role="img" accessibilityLabel={t(label)} className={PILL_CLASSES}>
      <Icon width={14} height={14} color={color} />
    </View>
  );
}

function RoleProfile({ contact }: { contact: Contact }) {
  const { t, i18n } = useTranslation();
  const facts = formatAgeHeightAndBirthday(contact, i18n.language, t);
  const identity = splitIdentityTags(contact.identity).join('/');
  const gender = isKnownGender(contact.gender) ? contact.gender : undefined;
  if (!gender && facts.length === 0 && !identity) return null;
  return (
    <View className="mt-3.5 items-start gap-2">
      {gender || facts.length > 0 ? (
        <View className="flex-row flex-wrap gap-2">
          {gender ? <GenderPill gender={gender} /> : null}
          {facts.map((fact) => (
            <ProfilePill key={fact}>{fact}</ProfilePill>
          ))}
        </View>
      ) : null}
      {identity ? <ProfilePill>{identity}</ProfilePill> : null}
    </View>
  );
}

interface RoleCardProps {
  contact: Contact;
  /** Opens the role's page. Undefined if the app has no page for the role. */
  onPress?: () => void;
}

export function RoleCard({ contact, onPress }: RoleCardProps) {
  const { t } = useTranslation();
  const content = (
    <>
      <RoleCardBackground />
      <View className="flex-row items-center gap-3.5">
        <View className="h-[76px] w-[76px] items-center justify-center rounded-full bg-white">
          <Avatar uri={contact.avatar} size={74} name={contact.name} />
        </View>
        <ThemedText
          type="subtitle"
          role="heading"
          numberOfLines={2}
          className="max-w-[220px] shrink"
        >
          {contact.name}
        </ThemedText>
      </View>
      <RoleProfile contact={contact} />
    </>
  );
  const cardClasses = 'overflow-hidden rounded-3xl p-5';
  if (!onPress) return <View className={cardClasses}>{content}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${contact.name}, ${t('角色详情')}`}
      className={`${cardClasses} active:opacity-80`}
      onPress={onPress}
    >
      {content}
    </Pressable>
  );
}
