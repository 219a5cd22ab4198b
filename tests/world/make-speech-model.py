# Makes files/speech-model/, a fake speech model of a few KB in the format of a real one. It knows
# the tones of tests/browser/fixtures/audio/marks.mp3. It recognises the same sentence in every
# sound, each character at its own tone, and asks to continue from the twelfth second. Like real
# models, it adds punctuation only after an example, and hallucinates over music: one higher tone
# makes it repeat itself, another makes it unsure of what it says.
#   python3 tests/world/make-speech-model.py    (needs Debian's python3-onnx)
import json
import math
from pathlib import Path

import numpy as np
from onnx import TensorProto, checker, helper, numpy_helper, save

SENTENCE = '海は広くて青い。'
WITHOUT_EXAMPLE = 'うみ'
HERTZ = [600 + 200 * i for i in range(len(SENTENCE))]
LOUD = 1.25
CIRCLES_HERTZ = 3000
UNSURE_HERTZ = 5000
SENTENCE_FRAMES = 600

folder = Path(__file__).parent / 'files' / 'speech-model'
(folder / 'onnx').mkdir(parents=True, exist_ok=True)


def write(name, content):
    (folder / name).write_text(json.dumps(content, ensure_ascii=False, indent=1) + '\n')


# Bytes as the tokenizer writes them: each invisible one is replaced by a visible character.
seen = [*range(33, 127), *range(161, 173), *range(174, 256)]
hidden = [byte for byte in range(256) if byte not in seen]
letters = {byte: chr(byte) for byte in seen} | {b: chr(256 + i) for i, b in enumerate(hidden)}
words = [''.join(letters[byte] for byte in char.encode()) for char in SENTENCE + WITHOUT_EXAMPLE]

SPECIAL = ['<|endoftext|>', '<|startoftranscript|>', '<|startofprev|>', '<|ja|>', '<|en|>', '<|transcribe|>', '<|notimestamps|>']
ids = {text: i for i, text in enumerate([*words, *SPECIAL])}
end, start, example, ja, en, transcribe, no_times = (ids[text] for text in SPECIAL)
first_time = no_times + 1
vocabulary = first_time + 1501

write('tokenizer.json', {
    'version': '1.0',
    'added_tokens': [
        {'id': ids[text], 'content': text, 'single_word': False, 'lstrip': False, 'rstrip': False,
         'normalized': False, 'special': True} for text in SPECIAL
    ],
    'normalizer': None,
    'pre_tokenizer': {'type': 'ByteLevel', 'add_prefix_space': False, 'trim_offsets': True},
    'post_processor': None,
    'decoder': {'type': 'ByteLevel', 'add_prefix_space': True, 'trim_offsets': True},
    'model': {'type': 'BPE', 'vocab': ids, 'merges': [], 'unk_token': '<|endoftext|>'},
})
write('tokenizer_config.json', {'tokenizer_class': 'WhisperTokenizer', 'eos_token': '<|endoftext|>'})
write('preprocessor_config.json', {
    'feature_extractor_type': 'WhisperFeatureExtractor', 'processor_class': 'WhisperProcessor',
    'chunk_length': 30, 'feature_size': 80, 'hop_length': 160, 'n_fft': 400, 'n_samples': 480000,
    'nb_max_frames': 3000, 'sampling_rate': 16000,
})
tokens = {'decoder_start_token_id': start, 'eos_token_id': end, 'pad_token_id': end, 'bos_token_id': end}
write('config.json', {
    'model_type': 'whisper', 'architectures': ['WhisperForConditionalGeneration'],
    'is_encoder_decoder': True, 'vocab_size': vocabulary, 'd_model': 80, 'num_mel_bins': 80,
    'max_source_positions': 1500, 'max_target_positions': 448, 'median_filter_width': 3,
    'encoder_layers': 1, 'encoder_attention_heads': 1,
    'decoder_layers': 1, 'decoder_attention_heads': 1, **tokens,
})
write('generation_config.json', {
    'is_multilingual': True, 'lang_to_id': {'<|ja|>': ja, '<|en|>': en},
    'task_to_id': {'transcribe': transcribe}, 'no_timestamps_token_id': no_times,
    'max_initial_timestamp_index': 50, 'max_length': 448, 'alignment_heads': [[0, 0]], **tokens,
})

# The next token for each token: the sentence between two timestamps, then the second timestamp
# again, and the end. The first timestamp shows whether there was an example. All others are treated
# alike.
rows = first_time + 3
following = np.full(rows, end, np.int64)
following[transcribe] = first_time + 1
following[:len(words)] = np.arange(1, len(words) + 1)
following[first_time], following[first_time + 1] = 0, len(SENTENCE)
sentence_end = first_time + SENTENCE_FRAMES
following[[len(SENTENCE) - 1, len(words) - 1, -1]] = sentence_end


def mel_band(hertz):
    """Returns the mel band in which a tone is loudest. The scale is linear up to 1000 Hz."""
    mel = lambda f: 3 * f / 200 if f < 1000 else 15 + 27 * math.log(f / 1000) / math.log(6.4)
    return round(mel(hertz) / mel(8000) * 81) - 1


tones = np.zeros((rows, 80), np.float32)
for i, hertz in enumerate(HERTZ):
    tones[i, mel_band(hertz)] = 1
start_of_sound = np.zeros((rows, 1), np.float32)
start_of_sound[[first_time, first_time + 1]] = 1


def only(tokens, value):
    """Returns logits in favour of these tokens."""
    logits = np.zeros(vocabulary, np.float32)
    logits[tokens] = value
    return logits


def graph(name, nodes, inputs, outputs, constants):
    tensor = lambda name, kind, shape: helper.make_tensor_value_info(name, kind, shape)
    content = helper.make_graph(
        nodes, name, [tensor(*each) for each in inputs], [tensor(*each) for each in outputs],
        [numpy_helper.from_array(np.array(value), name) for name, value in constants.items()],
    )
    model = helper.make_model(content, opset_imports=[helper.make_opsetid('', 13)], ir_version=8)
    checker.check_model(model)
    save(model, str(folder / 'onnx' / f'{name}_quantized.onnx'))


node = helper.make_node
FLOAT, INT64 = TensorProto.FLOAT, TensorProto.INT64

graph(
    'encoder_model',
    [
        node('MaxPool', ['input_features'], ['halved'], kernel_shape=[2], strides=[2]),
        node('Transpose', ['halved'], ['last_hidden_state'], perm=[0, 2, 1]),
    ],
    [('input_features', FLOAT, [1, 80, 3000])],
    [('last_hidden_state', FLOAT, [1, 1500, 80])],
    {},
)

def since_tone(of, name):
    """Computes 0 before the tokens' tones are first heard, and 1 from then on."""
    return [
        node('Min', [of, 'last_row'], [f'{name}_row']),
        node('Gather', ['tones', f'{name}_row'], [f'{name}_bands']),
        node('MatMul', [f'{name}_bands', 'mel'], [f'{name}_volume']),
        node('Greater', [f'{name}_volume', 'loud'], [f'{name}_is_loud']),
        node('Cast', [f'{name}_is_loud'], [f'{name}_loud'], to=FLOAT),
        node('CumSum', [f'{name}_loud', 'time_axis'], [f'{name}_count']),
        node('Clip', [f'{name}_count', 'zero', 'one'], [name]),
    ]


def when_heard(band, name, logits):
    """Computes the logits if a tone is heard most of the time, or else 0."""
    return [
        node('Gather', ['mel', band], [f'{name}_tone'], axis=1),
        node('Greater', [f'{name}_tone', 'loud'], [f'{name}_is_loud']),
        node('Cast', [f'{name}_is_loud'], [f'{name}_loud'], to=FLOAT),
        node('ReduceMean', [f'{name}_loud'], [f'{name}_share'], keepdims=0),
        node('Round', [f'{name}_share'], [f'{name}_mostly']),
        node('Mul', [f'{name}_mostly', logits], [name]),
    ]


graph(
    'decoder_model_merged',
    [
        node('Transpose', ['encoder_hidden_states'], ['mel'], perm=[0, 2, 1]),
        node('Min', ['input_ids', 'last_row'], ['row']),
        node('Gather', ['following', 'row'], ['next_ids']),
        node('OneHot', ['next_ids', 'depth', 'off_on'], ['choice']),
        node('Equal', ['input_ids', 'example'], ['is_example']),
        node('Cast', ['is_example'], ['examples'], to=FLOAT),
        node('ReduceMax', ['examples'], ['had_example'], keepdims=0),
        node('Mul', ['had_example', 'first_time'], ['after_example']),
        *when_heard('circles_band', 'in_circles', 'circle'),
        *when_heard('unsure_band', 'unsure', 'any_word'),
        node('Max', ['choice', 'else_end', 'after_example', 'in_circles', 'unsure'], ['logits']),
        # The attention to each token lasts from its own tone to that of the next token.
        *since_tone('input_ids', 'begun'),
        *since_tone('next_ids', 'over'),
        node('Gather', ['start_of_sound', 'row'], ['at_start']),
        node('Add', ['begun', 'at_start'], ['begun_or_start']),
        node('Sub', ['begun_or_start', 'over'], ['attention']),
        node('Unsqueeze', ['attention', 'head_axis'], ['cross_attentions.0']),
    ],
    [('input_ids', INT64, [1, 'length']), ('encoder_hidden_states', FLOAT, [1, 1500, 80])],
    [
        ('logits', FLOAT, [1, 'length', vocabulary]),
        ('cross_attentions.0', FLOAT, [1, 1, 'length', 1500]),
    ],
    {
        'following': following, 'last_row': np.int64(rows - 1), 'depth': np.int64(vocabulary), 'off_on': np.float32([0, 20]),
        'else_end': only(end, 1), 'tones': tones, 'example': np.int64(example), 'first_time': only(first_time, 40),
        'circle': only(len(SENTENCE), 40), 'any_word': only(range(end + 1), 19) + only(end, 0.5),
        'circles_band': np.int64(mel_band(CIRCLES_HERTZ)), 'unsure_band': np.int64(mel_band(UNSURE_HERTZ)),
        'loud': np.float32(LOUD), 'time_axis': np.int64(2), 'head_axis': np.int64([1]),
        'zero': np.float32(0), 'one': np.float32(1), 'start_of_sound': start_of_sound,
    },
)
