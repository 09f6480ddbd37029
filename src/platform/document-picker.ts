import { addressOfPicked } from './files';

export interface PickedFile {
  uri: string;
  name: string;
  mimeType?: string;
  size?: number;
}

/** For a file that the page was given; its address lasts as long as the page. */
export const pickedFrom = (file: File): PickedFile => ({
  uri: addressOfPicked({ uri: URL.createObjectURL(file), file }),
  name: file.name,
  mimeType: file.type || undefined,
  size: file.size,
});

/** The file that the user chooses; null when the choice was given up. */
export function pickDocument(): Promise<PickedFile | null> {
  const input = Object.assign(document.createElement('input'), { type: 'file', hidden: true });
  document.body.append(input); // some browsers forget one that stands nowhere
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
