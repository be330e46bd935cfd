/** Safari doesn't scale videos within an SVG along with it: they are put where they belong. */

export function keepVideosInPlace(frame: HTMLIFrameElement): void {
	const { contentDocument, contentWindow } = frame;
	const videos = [...(contentDocument?.querySelectorAll('video') ?? [])];
	if (!videos.length) return;
	const place = () => videos.forEach(placeVideo);
	place();
	// Placing changes styles inside the file and not the frame's own attributes, so it doesn't set
	// this off again.
	new MutationObserver(place).observe(frame, { attributes: true });
	contentWindow?.addEventListener('resize', place);
}

/**
 * Expects the video in a container directly within a foreignObject; others are left alone.
 */
function placeVideo(video: HTMLVideoElement): void {
	const container = video.parentElement;
	const foreignObject = container?.parentElement as unknown as SVGForeignObjectElement | null | undefined;
	const svg = foreignObject?.closest('svg');
	if (!container || !foreignObject || !svg) return;
	const { width, height } = svg.getBoundingClientRect();
	const { width: ownWidth, height: ownHeight } = svg.viewBox.baseVal;
	const [across, down] = [width / ownWidth, height / ownHeight];
	const scale = Math.min(across, down);
	// The container scales around its middle, so it has to be moved to where its scaled start
	// belongs. With a ratio and scale of 2, no border, start 100 and length 200, this gives -100 -
	// 100 + 200 + 200 = 200: the container then reaches from 200 to 600, twice its 100 to 300.
	const offset = (start: SVGAnimatedLength, size: SVGAnimatedLength, border: number, ratio: number) => {
		const [from, length] = [start.baseVal.value, size.baseVal.value];
		return -length / 2 - from + border / 4 + (length * ratio) / 2 + from * ratio;
	};
	const { x, y, width: w, height: h } = foreignObject;
	const left = offset(x, w, width - scale * ownWidth, across);
	const top = offset(y, h, height - scale * ownHeight, down);
	container.style.transform = `translate(${left}px, ${top}px) scale(${scale})`;
}
