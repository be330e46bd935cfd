/** Makes a short video with a sound, for who needs one to play. It runs in a page, alone, and gives a data address. */
export async function recordVideo(color: string): Promise<string> {
	const canvas = document.createElement('canvas');
	[canvas.width, canvas.height] = [64, 36];
	const context = canvas.getContext('2d')!;
	const audio = new AudioContext();
	const sound = audio.createMediaStreamDestination();
	const tone = audio.createOscillator();
	tone.connect(sound);
	tone.start();
	const stream = new MediaStream([...canvas.captureStream(30).getTracks(), ...sound.stream.getAudioTracks()]);
	const recorder = new MediaRecorder(stream, { mimeType: 'video/webm' });
	const pieces: Blob[] = [];
	// On a busy machine it may take seconds until the first picture is in it.
	const begun = new Promise<void>((begin) => {
		recorder.ondataavailable = ({ data }) => {
			pieces.push(data);
			if (data.size) begin();
		};
	});
	recorder.start(100);
	const paint = setInterval(() => {
		context.fillStyle = color;
		context.fillRect(0, 0, canvas.width, canvas.height);
	}, 30);
	await begun;
	await new Promise((recorded) => setTimeout(recorded, 1000));
	await new Promise((stopped) => {
		recorder.onstop = stopped;
		recorder.stop();
	});
	clearInterval(paint);
	await audio.close();
	const reader = new FileReader();
	await new Promise((read) => {
		reader.onload = read;
		reader.readAsDataURL(new Blob(pieces, { type: 'video/webm' }));
	});
	return reader.result as string;
}
