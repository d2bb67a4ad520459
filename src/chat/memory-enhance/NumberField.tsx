import { ThemedInput } from '@/ui/kit';

interface NumberFieldProps {
  label: string;
  value: number;
  onChange: (value: number) => void;
}

/**
 * Selects the number after each click. In browsers, `selectTextOnFocus` is not enough, because the
 * click then moves the cursor and removes the selection.
 */
const SELECT_ON_CLICK_PROPS: object = {
  onClick: ({ currentTarget }: { currentTarget: HTMLInputElement }) => currentTarget.select(),
};

/**
 * A text field for a number. Selects the number when the field gets the focus. Without the
 * selection, a user who deletes the number would see 0 and type the new number after it.
 */
export const NumberField = ({ label, value, onChange }: NumberFieldProps) => (
  <ThemedInput
    keyboardType="numeric"
    selectTextOnFocus
    accessibilityLabel={label}
    value={String(value)}
    onChangeText={(text) => onChange(Number(text))}
    className="min-h-11 w-[72px] rounded-xl bg-surface-muted px-2 text-center"
    {...SELECT_ON_CLICK_PROPS}
  />
);
