/** A moment as people type it, "YYYY-MM-DD" and "HH:mm" in the device's own time, and back. */
import { toLatinDigits } from './text';

const two = (n: number) => String(n).padStart(2, '0');

export function localDateInput(time: number): { date: string; time: string } {
  const moment = new Date(time);
  const year = String(moment.getFullYear()).padStart(4, '0');
  return {
    date: `${year}-${two(moment.getMonth() + 1)}-${two(moment.getDate())}`,
    time: `${two(moment.getHours())}:${two(moment.getMinutes())}`,
  };
}

/** Null for an invalid date, and for a time that daylight saving skips. */
export function parseLocalDate(date: string, time = '00:00'): number | null {
  const typed = `${toLatinDigits(date).trim()} ${toLatinDigits(time).trim()}`;
  const parts = /^(\d{4})-(\d{2})-(\d{2}) (\d{2}):(\d{2})$/.exec(typed)?.slice(1).map(Number);
  if (!parts) return null;
  const [year = 0, month = 0, day = 0, hour = 0, minute = 0] = parts;
  const moment = new Date(year, month - 1, day, hour, minute);
  // `Date` turns an invalid date into another one, which is then written differently.
  const found = localDateInput(moment.getTime());
  return `${found.date} ${found.time}` === typed ? moment.getTime() : null;
}
