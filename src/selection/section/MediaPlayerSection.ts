import { app } from '../../core/app';
import type { Range2D } from '../../geometry/Range2D';
import type { SelectionInfo } from '../../protocol/objects/selection';
import { ElementOnObject } from './ElementOnObject';
import './objectElements.css';

/** CSS pixels at the lower end of the player, where browsers have its buttons. */
const CONTROLS = 72;

/** Plays a selected video or sound in its place. Its picture can still be dragged, as the object's. */
export class MediaPlayerSection extends ElementOnObject {
	readonly url: string;
	private readonly player: HTMLMediaElement;
	private isHeld = false;

	constructor({ url = '', mimeType = '', srt }: SelectionInfo, box: Range2D) {
		super('media player', box, 'media-player');
		this.url = url;
		this.player = document.createElement(mimeType.startsWith('audio/') ? 'audio' : 'video');
		this.player.controls = true;
		const source = document.createElement('source');
		source.src = url;
		source.type = mimeType;
		this.player.append(source);
		if (srt) {
			const track = document.createElement('track');
			track.kind = 'subtitles';
			track.src = srt;
			this.player.append(track);
		}
		this.player.addEventListener('pointerdown', (event) => {
			this.isHeld = true;
			this.leaveToTheObject(event);
		});
		this.player.addEventListener('mousedown', (event) => this.leaveToTheObject(event));
		this.player.addEventListener('pointermove', (event) => this.followPress(event));
		this.getHTMLObject().append(this.player);
	}

	override onInitialize(): void {
		super.onInitialize();
		const release = () => {
			this.isHeld = false;
		};
		window.addEventListener('pointerup', release, { signal: this.signal });
	}

	/** Firefox keeps the presses on a player to itself: there the first move after one tells of it. */
	private followPress(event: PointerEvent): void {
		const wasHeld = this.isHeld;
		this.isHeld = (event.buttons & 1) !== 0;
		if (wasHeld || !this.isHeld) return;
		const { clientX, clientY, pointerId, pointerType, isPrimary, shiftKey, ctrlKey, altKey, metaKey } = event;
		const press = {
			...{ clientX, clientY, pointerId, pointerType, isPrimary, shiftKey, ctrlKey, altKey, metaKey },
			...{ bubbles: true, cancelable: true, buttons: 1 },
		};
		this.player.dispatchEvent(new PointerEvent('pointerdown', press));
		this.player.dispatchEvent(new MouseEvent('mousedown', press));
	}

	/** The canvas takes the pointer from here on, until the button comes up. */
	private leaveToTheObject(event: PointerEvent | MouseEvent): void {
		const { height } = this.player.getBoundingClientRect();
		const isOnControls = event.offsetY > height - Math.min(CONTROLS, height / 2);
		if (isOnControls || this.player instanceof HTMLAudioElement || event.button !== 0) return;
		// Without its press the pointer would bring none to the canvas either.
		if (event.type === 'mousedown') event.preventDefault();
		const Again = event.type === 'pointerdown' ? PointerEvent : MouseEvent;
		app.sectionContainer.canvas.dispatchEvent(new Again(event.type, event));
	}

	override onRemove(): void {
		const hadFocus = this.player === document.activeElement;
		this.player.pause();
		super.onRemove();
		if (hadFocus) app.map.focus();
	}

	protected override placeElement(): void {
		super.placeElement();
		const { style } = this.getHTMLObject();
		const [width, height] = this.size;
		style.width = `${width / app.dpiScale}px`;
		style.height = `${height / app.dpiScale}px`;
	}
}
