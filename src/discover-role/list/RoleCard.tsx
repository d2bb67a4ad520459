import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import type { BotRecord } from '@/roles';
import { FemaleIcon, MaleIcon } from '@/ui/icons';
import { Avatar, Button } from '@/ui/kit';

interface RoleCardProps {
  bot: BotRecord;
  /** The user has this role already. */
  isAdded: boolean;
  disabled: boolean;
  onChat: () => void;
}

/** A published role, and the way to a chat with it. */
export function RoleCard({ bot, isAdded, disabled, onChat }: RoleCardProps) {
  const { t } = useTranslation();
  const introduction = bot.description ?? bot.intro;
  const action = t(isAdded ? '继续聊天' : '去聊天');

  return (
    <View className="flex-row gap-3 rounded-3xl bg-surface p-4">
      <Avatar uri={bot.avatar} size={84} />
      <View className="min-w-0 flex-1">
        <View className="flex-row items-center gap-1.5">
          <Text
            role="heading"
            numberOfLines={1}
            className="shrink text-[17px] font-semibold leading-6 text-text"
          >
            {bot.nickname}
          </Text>
          {bot.gender === 'MALE' ? <MaleIcon /> : null}
          {bot.gender === 'FEMALE' ? <FemaleIcon /> : null}
        </View>
        {introduction ? (
          <Text numberOfLines={3} className="mt-1 text-[13px] leading-[19px] text-text/70">
            {introduction}
          </Text>
        ) : null}
        <Button
          text={action}
          accessibilityLabel={`${action} ${bot.nickname}`}
          disabled={disabled}
          onPress={onChat}
          className="mt-2 min-h-11 self-end rounded-full bg-primary/20 px-5"
          textClassName="text-[14px] font-semibold text-text"
        />
      </View>
    </View>
  );
}
