import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button, ThemedInput, ThemedText } from '@/ui/kit';
import { formatLimitedPositiveInteger, parseLimitedPositiveInteger } from './limitedInteger';
import type { ChatPreferences } from './preferenceFields';

const FIELD_CLASS = 'h-11 min-h-11 w-20 rounded-xl bg-surface-muted px-2 text-center';

function NumberField({
  label,
  value,
  onChange,
}: {
  label: string;
  value?: number;
  onChange: (value: number) => void;
}) {
  return (
    <ThemedInput
      accessibilityLabel={label}
      keyboardType="numeric"
      selectTextOnFocus
      value={formatLimitedPositiveInteger(value)}
      onChangeText={(text) => onChange(parseLimitedPositiveInteger(text))}
      className={FIELD_CLASS}
    />
  );
}

const FieldNote = ({ text }: { text: string }) => (
  <ThemedText type="comment" className="text-text/70">
    {text}
  </ThemedText>
);

const DEFAULT_MESSAGE_LIMIT = 100;

/**
 * The settings for proactive messages: how often roles (AI characters) write first, and how many
 * messages they may send without a reply.
 */
export function ProactiveMessageFields({
  preferences,
  onChange,
}: {
  preferences: ChatPreferences;
  onChange: (changes: Partial<ChatPreferences>) => void;
}) {
  const { t } = useTranslation();
  const { backgroundInterval: interval, backgroundMessageLimit: limit } = preferences;
  const hasLimit = limit !== undefined;

  return (
    <View className="gap-4 py-3 pl-8 pr-4">
      <View className="gap-1">
        <View className="flex-row items-center justify-between gap-3">
          <ThemedText type="moment" className="shrink">
            {t('互动检测频率(分钟)')}
          </ThemedText>
          <NumberField
            label={t('互动检测频率(分钟)')}
            value={interval && interval / 60}
            onChange={(minutes) => onChange({ backgroundInterval: minutes * 60 })}
          />
        </View>
        <FieldNote text={t('数值越小，角色互动越频繁，Pirra 消耗越多')} />
      </View>
      <View className="gap-1">
        <View className="flex-row items-center justify-between gap-3">
          <View className="shrink items-start">
            <ThemedText type="moment">{t('消息条数上限')}</ThemedText>
            <Button
              text={hasLimit ? t('取消上限') : t('设置上限')}
              className="touch-target -ml-1 min-h-8 overflow-visible rounded-full px-1"
              textClassName="text-[13px] leading-[18px] text-text/70 underline"
              hitSlop={6}
              onPress={() =>
                onChange({ backgroundMessageLimit: hasLimit ? undefined : DEFAULT_MESSAGE_LIMIT })
              }
            />
          </View>
          {hasLimit ? (
            <NumberField
              label={t('消息条数上限')}
              value={limit}
              onChange={(backgroundMessageLimit) => onChange({ backgroundMessageLimit })}
            />
          ) : (
            <View className="min-h-11 min-w-20 items-center justify-center rounded-xl bg-surface-muted px-3">
              <Text className="text-[14px] leading-5 text-text/70">{t('无上限')}</Text>
            </View>
          )}
        </View>
        <FieldNote text={t('当你未回复角色时，角色可以给你主动发送的消息条数上限')} />
      </View>
    </View>
  );
}
