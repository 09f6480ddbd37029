import { addressOfPicked } from './files';

export interface PickedFile {
  uri: string;
  name: string;
  mimeType?: string;
  size?: number;
}

/** For a file that the browser gave to the page. The address is valid until the page closes. */
export const pickedFrom = (file: File): PickedFile => ({
  uri: addressOfPicked({ uri: URL.createObjectURL(file), file }),
  name: file.name,
  mimeType: file.type || undefined,
  size: file.size,
});

/** The file that the user chooses; null if they cancel. */
export function pickDocument(): Promise<PickedFile | null> {
  const input = Object.assign(document.createElement('input'), { type: 'file', hidden: true });
  document.body.append(input); // some browsers drop an input outside the page
  return new Promise((resolve) => {
    const end = () => {
      input.remove();
      const file = input.files?.[0];
      resolve(file ? pickedFrom(file) : null);
    };
    input.addEventListener('change', end);
    input.addEventListener('cancel', end);
    input.click();
  });
}
