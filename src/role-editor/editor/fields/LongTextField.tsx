import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { cn } from '@/core/app';
import { fullscreenInputTitleMap, type RoleFieldWithWritingGuide } from '@/roles/contacts';
import { DANGER_TEXT_CLASS, ThemedInput, ThemedText } from '@/ui/kit';
import { ROLE_FIELD_LABELS } from '../../rules';
import { FieldBlock } from './FieldBlock';
import type { LongTextFieldConfig } from './longTexts';

interface LongTextFieldProps {
  config: LongTextFieldConfig;
  value?: string;
  onChange: (field: RoleFieldWithWritingGuide, value: string) => void;
}

/**
 * A text field with several lines. Memoized, so that typing in one field does not re-render other
 * fields with long texts.
 */
export const LongTextField = memo(function LongTextField({
  config,
  value = '',
  onChange,
}: LongTextFieldProps) {
  const { t } = useTranslation();
  const { field, badge, subtitle, hasOwnPlaceholder } = config;
  const title = t(ROLE_FIELD_LABELS[field]);
  const placeholder = t(config.placeholder);
  const { maxLength } = fullscreenInputTitleMap[field];
  return (
    <FieldBlock
      title={title}
      required={config.isRequired}
      subtitle={subtitle && t(subtitle)}
      badge={badge && t(badge)}
      badgeVariant={config.badgeVariant}
    >
      <View className="mt-2.5 rounded-2xl bg-surface-muted pl-3.5 pr-1 pt-3">
        <ThemedInput
          fullscreenEditId={field}
          fullscreenPlaceholder={hasOwnPlaceholder ? placeholder : undefined}
          accessibilityLabel={title}
          placeholder={placeholder}
          maxLength={maxLength}
          value={value}
          onChangeText={(newText) => onChange(field, newText)}
          // The heights are multiples of the line height, so that no line is cut off. The bottom
          // margin leaves space for the full-screen button.
          className={cn(
            'mb-9 min-h-[44px] p-0 pr-2.5 text-[15px] leading-[22px] web:[field-sizing:content]',
            value ? 'max-h-[198px]' : 'max-h-[88px]',
          )}
        />
        {value.length >= maxLength && (
          // The field cuts off pasted text at the limit, so show that the limit is reached.
          <ThemedText type="sm" className={cn('absolute bottom-2 left-3.5', DANGER_TEXT_CLASS)}>
            {`${value.length}/${maxLength}`}
          </ThemedText>
        )}
      </View>
    </FieldBlock>
  );
});
