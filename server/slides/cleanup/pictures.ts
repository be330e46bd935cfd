/** Pictures of which there is more than anybody sees, and how small they would be. */

import { createCanvas } from '@napi-rs/canvas';
import { Matrix2D } from '../../../src/geometry/Matrix2D';
import type { PictureFields } from '../../objects/fields';
import type { PageObject } from '../../objects/PageObject';
import { characterAt, pictureOf } from '../../text/pictures/pictures';

const TWIPS_PER_INCH = 1440;

/** Others have no pixels, or would stand still. */
const withPixels = /^data:image\/(?:png|jpeg|webp|bmp);/;

export function bytesOf(address: string): number {
	return Math.floor(((address.length - address.indexOf(',') - 1) * 3) / 4);
}

/** Dots per inch, as it stands on its slide. Nothing for what has no pixels. */
export function resolutionOf({ fields: { picture, transform } }: PageObject): number | undefined {
	const image = picture && withPixels.test(picture.file) && imageOf(picture.file);
	const matrix = Matrix2D.fromArray(transform);
	if (!image || !matrix) return undefined;
	const { cropLeft = 0, cropRight = 0 } = picture;
	const inches = matrix.lengthOfXAxis() / TWIPS_PER_INCH / (1 - cropLeft - cropRight);
	return inches > 0 ? Math.round(image.width / inches) : undefined;
}

export function hiddenPartOf({
	cropLeft = 0,
	cropRight = 0,
	cropTop = 0,
	cropBottom = 0,
}: PictureFields): number {
	return 1 - (1 - cropLeft - cropRight) * (1 - cropTop - cropBottom);
}

/** What shows of it, as a JPEG. Nothing when that is no smaller, or something would no longer show through. */
export async function smallerOf(
	picture: PictureFields,
	scale: number,
	quality: number,
): Promise<PictureFields | undefined> {
	const { cropLeft = 0, cropRight = 0, cropTop = 0, cropBottom = 0, ...rest } = picture;
	const image = imageOf(picture.file)!;
	const width = Math.max(1, Math.round(image.width * (1 - cropLeft - cropRight) * scale));
	const height = Math.max(1, Math.round(image.height * (1 - cropTop - cropBottom) * scale));
	const canvas = createCanvas(width, height);
	const context = canvas.getContext('2d');
	const [left, top] = [-cropLeft * image.width * scale, -cropTop * image.height * scale];
	context.drawImage(image, left, top, image.width * scale, image.height * scale);
	const { data } = context.getImageData(0, 0, width, height);
	for (let i = 3; i < data.length; i += 4) if (data[i] < 255) return undefined;
	const jpeg = await canvas.encode('jpeg', quality);
	const file = `data:image/jpeg;base64,${jpeg.toString('base64')}`;
	return file.length < picture.file.length ? { ...rest, file } : undefined;
}

function imageOf(address: string) {
	return pictureOf(characterAt(address) ?? '')?.image;
}
