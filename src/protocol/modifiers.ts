/** The engine's codes for modifier keys and mouse buttons. */

/** Modifier bits. They start above the key codes, so one number carries a key and its modifiers. */
export const VYXModifier = {
	SHIFT: 4096,
	CTRL: 8192,
	ALT: 16384,
	/** The Command key as pointer input reports it; keyboard input reports it as `CTRL`. */
	CTRLMAC: 32768,
} as const;

/** The part of a key message's code that names the key. */
export const KEY_MASK = 4095;

/** Buttons of "mouse" messages. */
export const QFButtons = { left: 1, middle: 2, right: 4 } as const;

/** A pointer event's `buttons` when only that button is down. */
export const JSButtons = { left: 1, right: 2, middle: 4 } as const;
