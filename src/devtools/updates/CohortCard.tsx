/*
 * Holds the cohort text while the user edits it, and replaces it with what `onApply` returns. The
 * current cohort appears only as a placeholder, so the field starts empty.
 */
import { useState } from 'react';
import { ThemedInput } from '@/ui/kit';
import { ActionButton } from '../parts/ActionButton';
import { SectionCard } from '../parts/SectionCard';

interface CohortCardProps {
  current?: string;
  isEnabled: boolean;
  /** Answers the cohort that holds then. */
  onApply: (cohort: string) => string;
}

/** Chooses the group of devices to which this one belongs. */
export function CohortCard({ current, isEnabled, onApply }: CohortCardProps) {
  const [cohort, setCohort] = useState('');
  // Blank text cannot be applied, but the trimmed text serves only this test: `onApply` gets ' 7 '
  // with its spaces. The submit handler repeats the check because the keyboard does not use the
  // button.
  const canApply = isEnabled && cohort.trim() !== '';
  const apply = () => setCohort(onApply(cohort));
  return (
    <SectionCard title="Cohort 调试" note="修改后立即用于此设备后续的热更新检查。">
      <ThemedInput
        type="default"
        aria-label="Cohort"
        placeholder={current ?? '输入 cohort'}
        editable={isEnabled}
        autoCapitalize="none"
        autoCorrect={false}
        value={cohort}
        onChangeText={setCohort}
        onSubmitEditing={() => canApply && apply()}
      />
      <ActionButton label="应用 cohort" disabled={!canApply} onPress={apply} />
    </SectionCard>
  );
}
