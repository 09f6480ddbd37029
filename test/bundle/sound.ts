/** A phone's sound, as the native halves of expo-audio and of the meetings' library treat it. */
import type { Platform } from './native';
import { SharedObject } from './shared-object';

/** An iPhone switches its sound off this long after a player has paused, if no other plays. */
const REST_MS = 100;

class Recorder extends SharedObject {
  uri = 'file:///cache/Audio/note.m4a';
  isRecording = false;
  /** Stays true when the recording is interrupted. */
  hasBegun = false;
  /** An MPEG-4 file gets its index only when the recording ends. */
  isComplete = false;

  constructor(private readonly sound: Sound) {
    super();
    sound.recorders.add(this);
  }
  async prepareToRecordAsync() {
    Object.assign(this.sound, { isOn: true, mayListen: true });
  }
  record() {
    this.hasBegun = true;
    this.isRecording = true;
  }
  async stop() {
    this.isComplete ||= this.hasBegun;
    this.isRecording = false;
  }
  override release() {
    this.isComplete ||= this.isRecording;
    this.isRecording = false;
  }
  getStatus() {
    return { durationMillis: 65_000, metering: -20 };
  }
}

class Player extends SharedObject {
  id = '1';
  playing = false;
  currentStatus = {};

  constructor(
    private readonly sound: Sound,
    private readonly staysOn: boolean,
  ) {
    super();
    sound.players.add(this);
  }
  play() {
    this.sound.isOn = true;
    this.playing = true;
  }
  pause() {
    this.playing = false;
    if (this.staysOn) return;
    setTimeout(() => {
      if (![...this.sound.players].some(({ playing }) => playing)) this.sound.switchOff();
    }, REST_MS);
  }
  replace() {}
  setPlaybackRate() {}
}

const classesFor = (sound: Sound) => ({
  AudioRecorder: class extends Recorder {
    constructor() {
      super(sound);
    }
  },
  AudioPlayer: class extends Player {
    constructor(_source: unknown, _interval: number, staysOn: boolean) {
      super(sound, staysOn);
    }
  },
});

export class Sound {
  /**
   * An iPhone has one audio session for players, recorders and calls: on or off, with or without
   * the microphone.
   */
  isOn = false;
  mayListen = false;
  /** The meetings' library keeps the phone in call mode: screen on, other apps silent. */
  isInCall = false;
  route = 'speaker';
  readonly recorders = new Set<Recorder>();
  readonly players = new Set<Player>();
  readonly faults: string[] = [];

  constructor(private readonly platform: Platform) {}

  /** Whether the others in a meeting hear the user. */
  get isHeard() {
    return this.isInCall && this.isOn && this.mayListen;
  }

  /** Stops all recordings, as a phone call does. */
  interrupt() {
    for (const recorder of this.recorders) recorder.isRecording = false;
  }

  switchOff() {
    if (this.platform === 'android') return;
    this.isOn = false;
    this.interrupt();
  }

  /** ExpoAudio */
  get audio() {
    return {
      ...classesFor(this),
      requestRecordingPermissionsAsync: async () => ({ granted: true }),
      setAudioModeAsync: async ({ allowsRecording = false }) => {
        if (this.platform === 'android') {
          this.route = 'speaker'; // and this mode doesn't suit a call either
          return;
        }
        this.mayListen = allowsRecording;
        if (!allowsRecording) this.recorders.forEach((recorder) => void recorder.stop());
      },
    };
  }

  /** InCallManager */
  get call() {
    return {
      start: () => Object.assign(this, { isInCall: true, isOn: true, mayListen: true }),
      stop: (...tone: unknown[]) => {
        const fits = this.platform === 'ios' ? typeof tone[0] === 'string' : tone.length === 0;
        if (!fits) this.faults.push(`InCallManager.stop doesn't take ${JSON.stringify(tone)}`);
        this.isInCall = false;
        this.switchOff();
      },
      chooseAudioRoute: async (route: string) => {
        this.route = route;
      },
      getIsWiredHeadsetPluggedIn: async () => false,
      isBluetoothHeadsetConnected: async () => false,
      getCurrentAudioDevice: async () => this.route,
    };
  }
}
