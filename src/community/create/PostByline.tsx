import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { cn } from '@/core/app';
import { Arrow } from '@/ui/icons';
import { communityAuthorNameClassName } from '../post';

/** Shows who writes a post, and in which role's community the post appears. */
export function PostByline({ name, roleName }: { name: string; roleName: string }) {
  const { t } = useTranslation();
  return (
    <View className="min-h-10 flex-row items-center gap-1.5">
      <Text
        numberOfLines={1}
        className={cn(
          'max-w-[50%] shrink-0 text-[15px] font-medium leading-5',
          communityAuthorNameClassName('user'),
        )}
      >
        {name || t('我')}
      </Text>
      <Arrow size={12} />
      <Text numberOfLines={1} className="shrink text-[13px] leading-5 text-text/70">
        {t('{{name}}的社群', { name: roleName })}
      </Text>
    </View>
  );
}
