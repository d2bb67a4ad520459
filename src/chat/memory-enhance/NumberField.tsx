import { ThemedInput } from '@/ui/kit';

interface NumberFieldProps {
  label: string;
  value: number;
  onChange: (value: number) => void;
}

/**
 * In browsers, a click moves the cursor after the field has got focus, so select the number again.
 */
const selectOnClick: object = {
  onClick: ({ currentTarget }: { currentTarget: HTMLInputElement }) => currentTarget.select(),
};

/**
 * A field for a number. When the field gets focus, its number is selected. Otherwise, a user who
 * empties the field would see 0 and type behind that.
 */
export const NumberField = ({ label, value, onChange }: NumberFieldProps) => (
  <ThemedInput
    keyboardType="numeric"
    selectTextOnFocus
    accessibilityLabel={label}
    value={String(value)}
    onChangeText={(text) => onChange(Number(text))}
    className="min-h-11 w-[72px] rounded-xl bg-surface-muted px-2 text-center"
    {...selectOnClick}
  />
);
