import { memo } from 'react';
import { Text, View } from 'react-native';
import type { BotRecord } from '@/roles';
import { FemaleIcon, MaleIcon } from '@/ui/icons';
import { Avatar, Button } from '@/ui/kit';
import { normalizeRoleTags } from './normalizeRoleTags';
import { RoleCardTags } from './RoleCardTags';

interface RoleCardProps {
  bot: BotRecord;
  onPress: (bot: BotRecord) => void;
}

export const RoleCard = memo(function RoleCard({ bot, onPress }: RoleCardProps) {
  const introduction = bot.description ?? bot.intro;
  return (
    <Button
      accessibilityLabel={[bot.nickname, introduction].filter(Boolean).join('. ')}
      onPress={() => onPress(bot)}
      className="mx-4 mb-3 items-start justify-start gap-3.5 rounded-3xl bg-surface p-4"
    >
      <Avatar uri={bot.avatar} size={84} name={bot.nickname} />
      <View className="min-w-0 flex-1">
        <View className="flex-row items-center gap-1.5">
          <Text numberOfLines={1} className="shrink text-[17px] font-semibold leading-6 text-text">
            {bot.nickname}
          </Text>
          <View className="shrink-0">
            {bot.gender === 'MALE' ? <MaleIcon /> : null}
            {bot.gender === 'FEMALE' ? <FemaleIcon /> : null}
          </View>
        </View>
        {introduction ? (
          <Text numberOfLines={3} className="mt-0.5 text-[13px] leading-[19px] text-text/70">
            {introduction}
          </Text>
        ) : null}
        <RoleCardTags tags={normalizeRoleTags(bot.tags)} />
      </View>
    </Button>
  );
});
