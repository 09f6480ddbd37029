import { isDesktop } from './desktop';
import { type PickedFile, pickedFrom } from './document-picker';

export interface DropWatcher {
  /** Whether files may be dropped now. */
  isOpen: () => boolean;
  /** Called when files are dragged over the window, and when they leave it. */
  onHover: (isOver: boolean) => void;
  onDrop: (files: PickedFile[]) => void;
}

const carriesFiles = (event: DragEvent) => !!event.dataTransfer?.types.includes('Files');

/**
 * Reports files that are dropped onto the desktop shell's window, until the returned function is
 * called. Browsers accept no drops, but the default is prevented there too: it would open the file
 * in place of the app and lose unsent text.
 */
export function watchDrops({ isOpen: mayDrop, onHover, onDrop }: DropWatcher): () => void {
  const isOpen = () => isDesktop && mayDrop();
  const over = (event: DragEvent) => {
    if (!carriesFiles(event)) return;
    event.preventDefault();
    event.dataTransfer!.dropEffect = isOpen() ? 'copy' : 'none';
    onHover(isOpen());
  };
  const leave = (event: DragEvent) => {
    if (event.relatedTarget === null) onHover(false);
  };
  const drop = (event: DragEvent) => {
    if (!carriesFiles(event)) return;
    event.preventDefault();
    onHover(false);
    const files = [...event.dataTransfer!.files].map(pickedFrom);
    if (isOpen() && files.length > 0) onDrop(files);
  };
  addEventListener('dragover', over);
  addEventListener('dragleave', leave);
  addEventListener('drop', drop);
  return () => {
    removeEventListener('dragover', over);
    removeEventListener('dragleave', leave);
    removeEventListener('drop', drop);
  };
}
