import { cn } from '@/core/app';
import { BRIGHT_PINK_TEXT_CLASS, Button } from '@/ui/kit';

interface FilterTabProps {
  label: string;
  active: boolean;
  onPress: () => void;
}

/** A tab that filters the list of bills (the entries in the history of the balance). */
export const FilterTab = ({ label, active, onPress }: FilterTabProps) => (
  <Button
    accessibilityRole="tab"
    aria-selected={active}
    text={label}
    className={cn('min-h-11 rounded-full px-5', active ? 'bg-primary/20' : 'bg-surface')}
    textClassName={cn('text-[14px] leading-5', active ? BRIGHT_PINK_TEXT_CLASS : 'text-text/70')}
    onPress={onPress}
  />
);
