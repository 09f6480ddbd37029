import { useState } from 'react';
import { sessionMap } from '@/lib/store/session/session-memory';

/**
 * The forms of one kind, each under its own key. They outlive their screens: a half filled form is
 * kept until it is sent or the user signs out.
 */
export function keptForms<Form extends object>(empty: Form) {
  const kept = sessionMap<string, Form>();
  const read = (key: string): Form => kept.get(key) ?? empty;

  function useForm(key: string): [form: Form, change: (part: Partial<Form>) => void] {
    const [form, setForm] = useState(() => read(key));
    const change = (part: Partial<Form>) => {
      const next = { ...read(key), ...part };
      kept.set(key, next);
      setForm(next);
    };
    return [form, change];
  }
  return { useForm, read, forget: (key: string) => void kept.delete(key) };
}
