import { isDesktop } from './desktop';
import { type PickedFile, pickedFrom } from './document-picker';

export interface DropWatcher {
  /** Whether files may be dropped now. */
  isOpen: () => boolean;
  /** Files are being held over the window, or have left it. */
  onHover: (isOver: boolean) => void;
  onDrop: (files: PickedFile[]) => void;
}

const carriesFiles = (event: DragEvent) => !!event.dataTransfer?.types.includes('Files');

/**
 * Tells of files dragged onto the window of the desktop shell. Gives the end of it. Other windows take none, but they
 * don't open them in the app's place either: what was being written would be lost.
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
