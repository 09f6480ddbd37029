interface Recorded {
  uri: string;
  mime: string;
}

/** Records the microphone into a file. */
export interface Microphone {
  /** Starts recording, unless it is stopped while it starts. */
  start: () => Promise<void>;
  /** The recording's length in milliseconds and its current loudness, null if unknown. */
  sample: () => { elapsed: number; decibels: number | null };
  /** The recording; null when there is none. */
  stop: () => Promise<Recorded | null>;
  /** Ends the recording and releases the microphone. The recorded file stays. Never fails. */
  close: () => Promise<void>;
}

/** In order of preference. Every phone plays the first two. */
const TYPES = ['audio/mp4;codecs=mp4a.40.2', 'audio/mp4;codecs=opus', 'audio/webm;codecs=opus'];

const isRefusal = (error: unknown) =>
  error instanceof DOMException && error.name === 'NotAllowedError';

function loudness(analyser: AnalyserNode): number | null {
  const samples = new Float32Array(analyser.fftSize);
  analyser.getFloatTimeDomainData(samples);
  const power = samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length;
  return power > 0 ? 10 * Math.log10(power) : null;
}

function fileOf(pieces: Blob[], mimeType: string): Recorded {
  const [mime = ''] = mimeType.split(';');
  return { uri: URL.createObjectURL(new Blob(pieces, { type: mime })), mime };
}

/** Null if the user denies the microphone. */
export async function openMicrophone(): Promise<Microphone | null> {
  let stream: MediaStream;
  try {
    stream = await navigator.mediaDevices.getUserMedia({ audio: { channelCount: 1 } });
  } catch (error) {
    if (isRefusal(error)) return null;
    throw error;
  }
  const sound = new AudioContext();
  const analyser = sound.createAnalyser();
  sound.createMediaStreamSource(stream).connect(analyser);
  const mimeType = TYPES.find((type) => MediaRecorder.isTypeSupported(type));
  const recorder = new MediaRecorder(stream, { mimeType, audioBitsPerSecond: 64_000 });
  const pieces: Blob[] = [];
  recorder.ondataavailable = ({ data }) => pieces.push(data);
  let recording: Recorded | null = null;
  let startedAt: number | undefined;
  let length: number | undefined;
  const stopped = new Promise<void>((resolve) => {
    // It also stops by itself when the microphone is unplugged.
    recorder.onstop = () => {
      length = performance.now() - (startedAt ?? 0);
      resolve();
    };
  });

  const stop = async () => {
    if (startedAt === undefined) return;
    if (recorder.state !== 'inactive') recorder.stop();
    await stopped;
  };
  return {
    async start() {
      recorder.start();
      startedAt = performance.now();
    },
    sample: () => ({
      elapsed: length ?? (startedAt === undefined ? 0 : performance.now() - startedAt),
      decibels: loudness(analyser),
    }),
    async stop() {
      await stop();
      if (pieces.length > 0) recording ??= fileOf(pieces, recorder.mimeType);
      return recording;
    },
    async close() {
      await stop();
      for (const track of stream.getTracks()) track.stop();
      await sound.close().catch(() => undefined);
    },
  };
}
