export { DEFAULT_EMPTY_BIRTHDAY, MonthDayPickerSheet } from './MonthDayPickerSheet';
